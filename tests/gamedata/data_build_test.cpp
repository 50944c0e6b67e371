// Checks that the sheets in data/ have no faults, and that the data build reports faults in changed copies of them.

#include "data/authoring/csv_data.h"
#include "data/authoring/data_build.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>

namespace tidewake {
namespace {

const std::filesystem::path SOURCE = TIDEWAKE_SOURCE;

const SheetTexts& AuthoredSheets() {
    static const SheetTexts SHEETS = ReadSheets(SOURCE / "data");
    return SHEETS;
}

std::string AllOf(const std::vector<std::string>& faults) {
    std::string all;
    for (const std::string& fault : faults) all += fault + "\n";
    return all;
}

TEST(DataBuildTest, TheGameDataBuildsWithoutErrors) {
    GameDatabases databases;
    ServerRules rules;
    ASSERT_EQ(AllOf(BuildGameData(AuthoredSheets(), databases, rules)), "");

    // The fire goldfish isn't in the sheets: the build generates it. The server's rules work with it, too.
    const FishConfig* fish = databases.FishDB().GetConfig("fishGoldfishFire");
    ASSERT_TRUE(fish);
    EXPECT_EQ(fish->WorldId, "world1");
    EXPECT_GT(rules.SaleValue(*fish, 1, *databases.GameStageDB().GetFirstAdventureGameStage()), 0);
    // The build takes the collision data from the drawings, so every species must have a drawing.
    EXPECT_EQ(databases.FishCollisionsDB().GetConfigs().size(), databases.FishDB().GetConfigs().size());
    EXPECT_GT(databases.PlayerLevelDB().GetLevel("adventure", 65535), 50);
}

TEST(DataBuildTest, CellsCanContainRangesAndFormulas) {
    CSVData sheet("\xEF\xBB\xBF" // the byte order mark that some editors write
                  "Level\tXP\tReward\tRest\n"
                  "2..4\t{round(0.7 * (Level - 1) ^ 2.6)}\t{Level % 2 ? 'Chest' : 'Bait'}{Level}\t{XP / 4 - -2 ^ 2}\n"
                  "3\t{pick(Level, 7, 8, 9)}\t{max(1, min(5, 3)) == 3}\t{Level < 3 ? 1 : ceil(2.1) + floor(2.9)}\n",
                  '\t');
    sheet.Expand();
    std::string cells;
    for (int line = 0; line < sheet.Count(); ++line)
        for (auto& column : sheet.Indexes()) cells += sheet.GetString(line, column) + (column == "Rest" ? "\n" : " ");
    EXPECT_EQ(cells, "2 1 Bait2 4.25\n3 4 Chest3 5\n4 12 Bait4 7\n3 9 1 5\n");
    EXPECT_TRUE(sheet.Errors().empty());

    for (const char* wrong :
         {"1 +", "(1", "'x", "1 / 0", "1e300 + 0", "Odd + 1", "'a' * 2", "root(4)", "1.2.3", "pick(9, 1)", "1 2", ""}) {
        std::string error;
        auto names = [](auto name) { return name == "Odd" ? std::optional("nan") : std::nullopt; };
        FillFormulas("{" + std::string(wrong) + "}", names, error);
        EXPECT_NE(error, "") << "No error is reported for the formula " << wrong;
    }
}

TEST(DataBuildTest, EveryTextKeyInTheCodeExists) {
    std::string keys = "\n";
    for (auto& [file, text] : AuthoredSheets())
        if (file.starts_with("texts_"))
            for (size_t line = 0; line != text.npos; line = text.find('\n', line + 1))
                keys += text.substr(line + (line > 0), text.find('\t', line) - line - (line > 0)) + "\n";
    std::regex key("\"(txt_[A-Za-z0-9]+)\"");
    std::string missing;
    for (const char* room : {"accounts_services", "app", "backend", "common", "economy", "fishing", "hud",
                             "rewards_inventory", "tutorial"})
        for (auto& entry : std::filesystem::recursive_directory_iterator(SOURCE / "src" / room)) {
            if (!entry.is_regular_file()) continue;
            std::ifstream file(entry.path());
            std::string code{std::istreambuf_iterator<char>(file), {}};
            for (std::sregex_iterator at(code.begin(), code.end(), key), end; at != end; ++at)
                if (keys.find("\n" + at->str(1)) == keys.npos) // a prefix is enough, as the code completes some keys
                    missing += entry.path().filename().string() + ": " + at->str(1) + "\n";
        }
    EXPECT_EQ(missing, "");
}

// Changes a cell, which is found by its column and the content of any other cell in its row. Returns the line number.
int Edit(std::string& sheet, const std::string& row, const std::string& column, const std::string& value) {
    auto split = [](const std::string& text, char at) {
        std::vector<std::string> parts(1);
        for (char c : text) c == at ? void(parts.emplace_back()) : parts.back().push_back(c);
        return parts;
    };
    auto lines = split(sheet, '\n');
    auto columns = split(lines[0], '\t');
    size_t place = size_t(std::ranges::find(columns, column) - columns.begin());
    for (size_t i = 0; i < lines.size(); ++i) {
        auto cells = split(lines[i], '\t');
        if (std::ranges::find(cells, row) == cells.end()) continue;
        cells.at(place) = value;
        lines[i].clear();
        for (auto& cell : cells) lines[i] += (&cell == &cells[0] ? "" : "\t") + cell;
        sheet.clear();
        for (auto& line : lines) sheet += (&line == &lines[0] ? "" : "\n") + line;
        return int(i) + 1;
    }
    ADD_FAILURE() << "The sheet has no row with the cell " << row;
    return 0;
}

TEST(DataBuildTest, ReportsInvalidOrMissingGameData) {
    struct Case {
        const char *Sheet, *Row, *Column, *Value;
        const char* Fault; // "@" stands for the sheet and the line
    };
    const Case CASES[] = {
        {"GameStage", "gameStageAdventure3", "FishFilterID", "fishFilter",
         "@: there is no 'fishFilter' in FishFilter.tsv"},
        {"GameStage", "gameStageAdventure3", "FishFilterID", "", "@: column FishFilterID is empty"},
        {"Product", "productBaitSquid", "RewardGoodsId", "baitSquit", "@: there is no 'baitSquit' in Bait.tsv"},
        {"Product", "productBaitSquid", "CostGoodsId", "Cush", "@: there is no item 'Cush' of this type"},
        {"Product", "productBaitSquid", "CostGoodsType", "", "@: column CostGoodsType is empty"},
        {"Activity", "activityTogetherFish", "RewardChestID", "chestBest", "@: there is no 'chestBest' in Chest.tsv"},
        {"FishFilter", "fishFilterAdventure1", "FishIDs", "fishPufer",
         "Invalid fishID 'fishPufer' in filter 'fishFilterAdventure1'"},
        {"Gear", "rod3", "Id", "rod2", "@: 'rod2' appears twice"},
        {"Gear", "rod4", "Id", "rod00pk", "@: 'rod00pk' has the same hashed id as 'rod3'"},
        {"Chat", "txt_emoteBye", "Id", "aghz", "@: 'aghz' has the hashed id 0"},
        {"Fish", "fishCod", "LengthPixel", "long", "@: 'long' in column LengthPixel is not a whole number"},
        {"Fish", "fishCod", "MaxSpeed", "{2 * Rarety}", "@: there is no column 'Rarety'"},
        {"Fish", "fishCod", "MaxSpeed", "2\n\n",
         "the row has fewer cells than the first line, or follows an empty line"},
        {"ServerChat", "Love your hat!", "Text", "<<<<<<< Updated upstream\nLove your hat!",
         "@: an update has changed the same rows as you"},
        {"Bait", "Id", "Boost", "Boast", "@: unknown column 'Boast'"},
        {"Mission", "missionCritFish", "Objective", "Crit", "@: unknown value 'Crit' in column Objective"},
        {"Mission", "missionCritFish", "Tiers", "1,10,5,40,80", "@: needs rising tiers, and a reward for each"},
        {"GameStage", "gameStageAdventure3", "FLCExtraPowerPerRarityLevel", "3",
         "@: no player could hold the strongest fish"},
        {"GameStage", "gameStageAdventure3", "FLCBaseFishPower", "8", "@: uncommon fish put up no fight"},
        {"GameStage", "gameStageTutorial", "Id", "gameStageOther", "Tutorial game stage is missing from database"},
        {"Effect", "effectResistance{Rarity}", "Increment", "0.5", "@: Increment must be at least 1"},
        {"Gear", "rod6", "Rarity", "4", "Rod needs at least one item of each rarity"},
        {"Gear", "hatDefault", "Id", "hatStraw", "Missing config for the default gear with goods type 'Hat'"},
        {"PlayerLevel", "adventure", "Level", "3..70",
         "adventure needs each level from 2 on exactly once; look at level 2"},
        {"texts_content", "txt_rod2Title", "Key", "txt_rod22Title", "the text 'txt_rod2Title' is missing"},
        {"ServerChat", "Love your hat!", "Text", "Hi!", "the text 'txt_chat Hi!' is missing"},
        {"texts_content", "txt_missionCatchFishDesc", "German", "Fange Fische",
         "@: txt_missionCatchFishDesc has different placeholders in German and in English"},
        {"texts_content", "txt_fishSalmon", "German", "J\xE4ger", "@: the text is not UTF-8"},
        {"texts_content", "txt_fishSalmon", "Italian", "", "@: txt_fishSalmon has no Italian text"},
        {"ServerSpawn", "gameStageAdventure1", "Weights", "60,30,10,3,0",
         "the weights of gameStageAdventure1 do not match"},
        {"GameStage", "gameStageAdventure3", "WorldWidth", "35", "@: WorldWidth must be 36 to 234"},
        {"GameStage", "gameStageAdventure3", "WorldWidth", "235", "@: WorldWidth must be 36 to 234"},
        {"GameStage", "gameStageAdventure3", "WorldHeight", "19", "@: WorldWidth must be 36 to 234"},
        {"GameStage", "gameStageAdventure3", "WaterMaxDepth", "10", "@: WaterMaxDepth must be less than 10"},
        {"GameStage", "gameStageAdventure3", "TimeStart", "1.12.2026",
         "@: '1.12.2026' is not a date such as 2026-12-01"},
        {"GameStage", "gameStageAdventure3", "TimeEnd", "2030-01-01",
         "@: a stage with TimeStart or TimeEnd must have LevelRequired 1"},
        {"GameStage", "gameStageAdventure1", "TimeEnd", "2030-01-01", "@: every player begins here"},
        {"GameMode", "adventure", "RequireTag", "tester", "every player begins here"},
        {"ServerRules", "MaxBites", "Key", "MaxBytes", "there is no row 'MaxBites'"},
        {"ServerRules", "MaxBites", "Key", "MaxBytes", "@: unknown setting 'MaxBytes'"},
        {"ServerRules", "MaxBites", "Key", "Shyness", "@: 'Shyness' appears twice"},
        {"KeyValue", "KitSellMult", "Value", "2,5", "@: '2,5' in column Value is not a number such as 2.5"},
        {"KeyValue", "KitSellMult", "Value", "inf", "@: 'inf' in column Value is not a number such as 2.5"},
        {"KeyValue", "KitInventoryLimit", "Value", "60.5", "@: '60.5' in column Value is not a whole number"},
        {"KeyValue", "EnableFeedbackButton", "Value", "", "@: column Value is empty"},
        {"KeyValue", "KitSellMult", "Key", "KitSellExp", "@: 'KitSellExp' appears twice"},
        {"KeyValue", "KitSellMult", "Key", "KitSellExp", "there is no row 'KitSellMult'"},
        {"KeyValue", "WatchAdSkipTimerChestId", "Value", "chestRarer", "@: there is no 'chestRarer' in Chest.tsv"},
        {"ServerCatch", "300", "SaleValue", "11916", "@: the largest fish would be worth 65538 coins"},
        {"ServerRules", "PassLevel", "Value", "71", "PassLevel is not a level of the adventure"},
        {"ServerRules", "LightSeconds", "Value", "0", "LightSeconds must be at least 1"},
        {"ServerGift", "WelcomeLetter", "RewardGoodsId", "baitGlov", "@: there is no 'baitGlov' in Bait.tsv"},
        {"ServerGift", "WelcomeLetter", "Occasion", "Pass", "each occasion needs a gift; check WelcomeLetter"},
        {"Chest", "chestFirst", "GoodsTypes", "", "@: needs at least one type of gear"},
        {"Product", "productKitEpic1", "Rarity", "1", "the group KitOffer needs 1 to 6 products"},
        {"Product", "productKitUncommon1", "Rarity", "0", "characters (rarity 0) are not for sale"},
        {"Gear", "fisherHunter", "Rarity", "1", "must have rarity 0"},
        {"ServerMission", "missionDailyXP{Step}", "MissionID", "missionCatchFish",
         "ServerMission.tsv must list each daily mission once"},
        {"Bait", "", "", "", "Bait.tsv: the sheet is missing"},
    };
    LogCapture log;
    for (const Case& c : CASES) {
        SCOPED_TRACE(std::string("Missing fault: ") + c.Fault);
        SheetTexts sheets = AuthoredSheets();
        std::string file = std::string(c.Sheet) + ".tsv", expected = c.Fault;
        if (*c.Row) {
            int line = Edit(sheets.at(file), c.Row, c.Column, c.Value);
            if (expected[0] == '@') expected.replace(0, 1, file + ":" + std::to_string(line));
        } else {
            sheets.erase(file);
        }
        GameDatabases databases;
        ServerRules rules;
        std::string faults = AllOf(BuildGameData(sheets, databases, rules));
        EXPECT_TRUE(faults.find(expected) != faults.npos) << "Reported faults:\n" << faults;
    }
}

TEST(DataBuildTest, AnIncompleteRowOfASheetIsReportedOnlyOnce) {
    struct Place {
        const char *File, *Row, *Column;
    };
    for (auto [file, row, column] : {Place{"Fish.tsv", "fishCod", "LengthPixel"},
                                     {"ServerGift.tsv", "WelcomeLetter", "RewardGoodsId"},
                                     {"texts_content.tsv", "txt_rod2Title", "German"}}) {
        SheetTexts sheets = AuthoredSheets();
        Edit(sheets.at(file), row, column, "\n");
        GameDatabases databases;
        ServerRules rules;
        auto faults = BuildGameData(sheets, databases, rules);
        EXPECT_EQ(faults.size(), 1u) << AllOf(faults);
    }
}

TEST(DataBuildTest, ReportsALanguageWhoseTextsAreStillInEnglish) {
    SheetTexts sheets = AuthoredSheets();
    std::string& extra = sheets["texts_test.tsv"] = "Key";
    for (const LanguageConfig& language : LANGUAGES) extra += std::string("\t") + language.Name;
    for (int i = 0; i < 300; ++i) {
        extra += "\ntxt_test" + std::to_string(i);
        for (const LanguageConfig& language : LANGUAGES) {
            bool isCopied = language.Language == Language::English || language.Language == Language::German;
            extra += isCopied ? "\tBig Fish" : "\tPez grande";
        }
        extra += "\ntxt_testAnimal" + std::to_string(i);
        for (size_t j = 0; j < std::size(LANGUAGES); ++j) extra += "\tBarracuda";
    }
    GameDatabases databases;
    ServerRules rules;
    auto faults = BuildGameData(sheets, databases, rules);
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_TRUE(faults[0].ends_with("German texts are the same as in English")) << faults[0];
}
}
}
