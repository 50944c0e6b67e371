// The seas and their looks. Seas whose ids differ only in a final B, such as world1 and world1B, share their species.
// The WorldId of these species is the id without the B.
#pragma once

#include "common/text_format.h"
#include "gamedata/config_table.h"

namespace tidewake {

struct WorldConfig {
    std::string Id;
    std::string SkinId; // name of the folder with its drawings
    int Index = 0;

    const std::string& GetId() const { return Id; }
    std::string TitleId() const { return "txt_" + Id + "Title"; }
    std::string GetMenuPrefabPath() const { return "Icons/menuBackground" + StringUtil::UppercaseFirst(Id) + "Prefab"; }

    template<class Visitor> void Fields(Visitor& field) {
        field("Id", Id);
        field("SkinId", SkinId);
        field("Index", Index);
    }
};

class WorldDatabase : public ConfigTable<WorldConfig> {
public:
    WorldDatabase() : ConfigTable("World", "_worldConfig", false) {}
    const WorldConfig* GetWorldConfig(std::string_view worldId) const { return FindOrWarn(worldId, "worldId"); }
    const std::vector<WorldConfig>& GetWorldConfigs() const { return _rows; }
    void ParseConfig(const CSVData& sheet);
};

}
