#include "data/authoring/text_sheets.h"

#include <set>

namespace tidewake {

namespace {

// Returns the numbers of the placeholders in a text: "0" and "1" for "{0} of {1}".
std::set<std::string> Placeholders(std::string_view text) {
    std::set<std::string> numbers;
    for (size_t at = 0; (at = text.find('{', at)) != text.npos;) {
        ++at;
        numbers.emplace(text.substr(at, text.find_first_of(":}", at) - at));
    }
    return numbers;
}

std::string Unescaped(std::string text) {
    for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    return text;
}

// Counts the texts of one language, and how many of them are the same as in English. Single words don't count, as many
// are the same in several languages, such as "barracuda".
struct Copied {
    int Same = 0, All = 0;
};

}

std::vector<StringConfig> ReadTexts(const std::map<std::string, std::string>& sheets,
                                    const std::vector<NeededText>& needed, std::vector<std::string>& faults) {
    std::vector<StringConfig> texts;
    std::set<std::string> keys;
    std::map<std::string, Copied> copied;
    bool areWhole = true;
    for (auto& [file, content] : sheets) {
        if (!file.starts_with("texts_")) continue;
        CSVData sheet(content, '\t', file);
        areWhole &= sheet.Errors().empty(); // otherwise each text after the error would count as missing
        for (int line = 0; line < sheet.Count(); ++line) {
            StringConfig text;
            auto read = [&](const char* column, std::string& value) {
                value = Unescaped(sheet.GetString(line, column));
                if (column == std::string_view("Key")) return;
                if (value.empty() != text.English.empty())
                    sheet.AddError(line, text.Key + " has no " + (value.empty() ? column : "English") + " text");
                if (!value.empty() && Placeholders(value) != Placeholders(text.English))
                    sheet.AddError(line, text.Key + " has different placeholders in " + column + " and in English");
                if (text.English.find(' ') == std::string::npos) return;
                Copied& language = copied[column];
                ++language.All;
                language.Same += value == text.English;
            };
            text.Fields(read);
            if (text.Key.empty())
                sheet.AddError(line, "the key is missing");
            else if (!keys.insert(text.Key).second)
                sheet.AddError(line, text.Key + " appears twice");
            texts.push_back(std::move(text));
        }
        sheet.RefuseUnread();
        faults.insert(faults.end(), sheet.Errors().begin(), sheet.Errors().end());
    }

    for (const NeededText& text : needed)
        if (areWhole && !keys.contains(text.Key))
            faults.push_back(text.Place + ": the text '" + text.Key + "' is missing in texts_*.tsv");
    for (auto& [name, language] : copied)
        if (name != "English" && language.Same * 20 > language.All)
            faults.push_back("texts_*.tsv: " + std::to_string(language.Same) + " of " + std::to_string(language.All) +
                             " " + name + " texts are the same as in English");
    return texts;
}

}
