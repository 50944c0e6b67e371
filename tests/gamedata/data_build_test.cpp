// The sheets in data/ are fit to play, and the build refuses those that are not.

#include "gamedata/authoring/data_build.h"
#include "gamedata/kit_prices.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace tidewake {
namespace {

const SheetTexts& AuthoredSheets() {
    static const SheetTexts SHEETS = ReadSheets(std::filesystem::path(__FILE__).parent_path() / "../../data");
    return SHEETS;
}

std::string AllOf(const std::vector<std::string>& faults) {
    std::string all;
    for (const std::string& fault : faults) all += fault + "\n";
    return all;
}

TEST(DataBuildTest, TheAuthoredSheetsAreFitToPlay) {
    GameDatabases databases;
    ServerRules rules;
    ASSERT_EQ(AllOf(BuildGameData(AuthoredSheets(), databases, rules)), "");

    // A few numbers that go through formulas, ranges and generated rows.
    const FishConfig* fish = databases.FishDB().GetConfig("fishGoldfishFire");
    ASSERT_TRUE(fish);
    EXPECT_EQ(fish->WorldId, "world1");
    EXPECT_FLOAT_EQ(fish->MaxSpeed, 1.7f * 1.25f);
    EXPECT_EQ(databases.FishFilterDB().GetConfig("fishFilterAdventure2")->FishIDs.size(), 24u);
    EXPECT_EQ(databases.PlayerLevelDB().GetLevel("adventure", 212), 10);
    EXPECT_EQ(databases.PlayerLevelDB().GetLevelXPNeeded("adventure", 70), 42277);
    EXPECT_EQ(databases.FishUpgradeDB().GetConfig("fishGoldfish", Rarity::Common)->GetCost(9)->Amount, 474);
    const GameStageConfig& last = *databases.GameStageDB().GetGameStageConfig("gameStageAdventure8");
    EXPECT_EQ(rules.SaleValue(*fish, 2, last), 1650);
    EXPECT_EQ(rules.CatchXP(*fish, 1.5f, true), 52);
    EXPECT_EQ(rules.ChestCycle.size(), 24u);
    for (int level = 1; int price : {100, 300, 400, 500})
        EXPECT_EQ(KitPrices::GetUpgradeCostAtLevel(databases.KeyValueDB(), Rarity::Common, level++), price);
}

TEST(DataBuildTest, RefusesWhatWouldNotWork) {
    struct Case {
        const char *File, *Old, *New; // an edit of the sheets; the whole file when there is nothing old
        const char* Fault;
    };
    const Case CASES[] = {
        {"GameStage.tsv", "\tfishFilterAdventure3\t", "\tfishFilterAdventur3\t",
         "GameStage.tsv:5: there is no 'fishFilterAdventur3' in FishFilter.tsv"},
        {"Product.tsv", "\tbaitSquid\t", "\tbaitSquit\t", "Product.tsv:3: there is no 'baitSquit' in Bait.tsv"},
        {"Product.tsv", "\tCash\t20\t", "\tCush\t20\t", "Product.tsv:4: there are no goods 'Cush'"},
        {"FishFilter.tsv", "fishPuffer", "fishPufer",
         "FishFilter.tsv: Invalid fishID 'fishPufer' in filter 'fishFilterAdventure1'"},
        {"Gear.tsv", "rod3\t", "rod2\t", "Gear.tsv:16: 'rod2' stands twice"},
        {"Gear.tsv", "rod2\t", "rod00pk\t", "Gear.tsv:16: 'rod3' has the same hashed id as 'rod00pk'"},
        {"Chat.tsv", "txt_emoteBye", "aghz", "Chat.tsv:8: 'aghz' has the hashed id 0"},
        {"Fish.tsv", "\t150\t", "\tlong\t", "Fish.tsv:14: 'long' in column LengthPixel is no whole number"},
        {"Fish.tsv", "1.1 + 0.6 * Rarity", "1.1 + 0.6 * Rarety", "Fish.tsv:2: there is no column 'Rarety'"},
        {"Fish.tsv", "fishCod\tFalse", "\nfishCod\tFalse",
         "Fish.tsv:15: the row has fewer cells than the first line, or stands after an empty line"},
        {"Mission.tsv", "\tCritFish\t", "\tCriticalFish\t", "Mission.tsv:12: column Objective knows no 'CriticalFish'"},
        {"GameStage.tsv", "2.5 + 0.04", "2.9 + 0.04", "GameStage.tsv:2: no player could hold the strongest fish"},
        {"GameStage.tsv", "\t7.8\t", "\t7.1\t", "GameStage.tsv:2: uncommon fish put up no fight"},
        {"GameStage.tsv", "gameStageTutorial", "gameStageTuition", "GameStage.tsv: Tutorial game stage is missing"},
        {"Gear.tsv", "hatDefault", "hatStraw", "Gear.tsv: Missing config for the default gear with goods type 'Hat'"},
        {"PlayerLevel.tsv", "adventure\t2..70", "adventure\t3..70",
         "PlayerLevel.tsv: adventure needs each level from 2 on exactly once; look at level 2"},
        {"texts_content.tsv", "txt_rod2Title", "txt_rod22Title", "Gear.tsv:15: the text 'txt_rod2Title' is missing"},
        {"texts_content.tsv", "\tFange {0} Fische\t", "\tFange Fische\t",
         "has other placeholders in German than in English"},
        {"texts_content.tsv", "\tSalmone\t", "\t\t", "texts_content.tsv:18: txt_fishSalmon has no Italian text"},
        {"ServerSpawn.tsv", "60,30,10,0,0", "60,30,10,3,0",
         "ServerSpawn.tsv: the weights of gameStageAdventure1 do not fit"},
        {"ServerRules.tsv", "MaxBites", "MaxBytes", "ServerRules.tsv:2: there is no row 'MaxBites'"},
        {"Bait.tsv", nullptr, nullptr, "Bait.tsv: the sheet is missing"},
    };
    LogCapture log;
    for (const Case& c : CASES) {
        SCOPED_TRACE(c.Fault);
        SheetTexts sheets = AuthoredSheets();
        if (c.Old) {
            size_t at = sheets[c.File].find(c.Old);
            ASSERT_NE(at, std::string::npos);
            sheets[c.File].replace(at, std::strlen(c.Old), c.New);
        } else {
            sheets.erase(c.File);
        }
        GameDatabases databases;
        ServerRules rules;
        std::string faults = AllOf(BuildGameData(sheets, databases, rules));
        EXPECT_TRUE(faults.find(c.Fault) != faults.npos) << faults;
    }
}

TEST(DataBuildTest, RefusesALanguageThatRepeatsTheEnglish) {
    SheetTexts sheets = AuthoredSheets();
    std::string& extra = sheets["texts_test.tsv"] =
        "Key\tEnglish\tFrench\tItalian\tGerman\tSpanish\tPortugueseBrazil\n";
    for (int i = 0; i < 30; ++i) extra += "txt_test" + std::to_string(i) + "\tFish\tPoisson\tPesce\tFish\tPez\tPeixe\n";
    GameDatabases databases;
    ServerRules rules;
    auto faults = BuildGameData(sheets, databases, rules);
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_TRUE(faults[0].ends_with("German texts are the same as in English")) << faults[0];
}

}
}
