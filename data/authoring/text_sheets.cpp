#include "data/authoring/text_sheets.h"

#include <set>

namespace tidewake {

namespace {

// The numbers of the placeholders in a text, and whether anything else in it can be translated.
struct Shape {
    std::set<std::string> Placeholders;
    bool HasWords = false;

    explicit Shape(std::string_view text) {
        for (size_t i = 0; i < text.size(); ++i) {
            size_t end = text[i] == '{' ? text.find('}', i) : text[i] == '<' ? text.find('>', i) : text.npos;
            if (end == text.npos) {
                HasWords |= std::isalpha(uint8_t(text[i])) || uint8_t(text[i]) >= 0x80;
                continue;
            }
            if (text[i] == '{') Placeholders.emplace(text.substr(i + 1, text.find_first_of(":}", i) - i - 1));
            i = end;
        }
    }
};

std::string Unescaped(std::string text) {
    for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    return text;
}

// Words and texts of one language that are the same as in English.
struct Copied {
    int Same = 0, All = 0;
};

}

std::vector<StringConfig> ReadTexts(const std::map<std::string, std::string>& sheets,
                                    const std::vector<NeededText>& needed, std::vector<std::string>& faults) {
    std::vector<StringConfig> texts;
    std::set<std::string> keys;
    std::map<std::string, Copied> copied;
    for (auto& [file, content] : sheets) {
        if (!file.starts_with("texts_")) continue;
        CSVData sheet(content, '\t', file);
        for (int line = 0; line < sheet.Count(); ++line) {
            StringConfig text;
            auto read = [&](const char* column, std::string& value) {
                value = Unescaped(sheet.GetString(line, column));
                if (column == std::string_view("Key")) return;
                if (value.empty() != text.English.empty())
                    sheet.AddError(line, text.Key + " has no " + (value.empty() ? column : "English") + " text");
                Shape shape(value), english(text.English);
                if (!value.empty() && shape.Placeholders != english.Placeholders)
                    sheet.AddError(line, text.Key + " has other placeholders in " + column + " than in English");
                Copied& language = copied[column];
                language.All += english.HasWords;
                language.Same += english.HasWords && value == text.English;
            };
            text.Fields(read);
            if (text.Key.empty())
                sheet.AddError(line, "the key is missing");
            else if (!keys.insert(text.Key).second)
                sheet.AddError(line, text.Key + " stands twice");
            texts.push_back(std::move(text));
        }
        faults.insert(faults.end(), sheet.Errors().begin(), sheet.Errors().end());
    }

    for (const NeededText& text : needed)
        if (!keys.contains(text.Key)) faults.push_back(text.Place + ": the text '" + text.Key + "' is missing");
    for (auto& [name, language] : copied)
        if (name != "English" && language.Same * 20 > language.All)
            faults.push_back("texts_*.tsv: " + std::to_string(language.Same) + " of " + std::to_string(language.All) +
                             " " + name + " texts are the same as in English");
    return texts;
}

}
