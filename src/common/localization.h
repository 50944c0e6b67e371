// All texts that the player reads. The code names them by keys that begin with "txt_"; the texts are in the game data.
#pragma once

#include "common/text_format.h"
#include "engine/event.h"

namespace tidewake {

// The player's options store these numbers, so add new languages at the end.
enum class Language { English, French, Spanish, Italian, German, PortugueseBrazil, Debug };

// A text key, and the text in each language. If a text is empty, the English text is shown.
struct StringConfig {
    std::string Key, English, French, Italian, German, Spanish, PortugueseBrazil;

    const std::string& Get(Language lang) const;
    void Add(Language lang, std::string txt);
    bool IsValid() const { return !Key.empty(); }

    template<class Visitor> void Fields(Visitor& field);
};

struct LanguageConfig {
    enum Language Language;
    const char* Name;                 // name of this language's column in data/texts_*.tsv
    std::string StringConfig::* Text; // the StringConfig member for this language
    std::string_view DeviceCode;      // how the device's language setting begins: "fr" for fr_CA
    const char* Label = nullptr;      // text key of its name in the settings; without a key, players can't choose it
    bool IsOfferedToAll = false;      // if false, only players whose device uses this language can choose it
};

inline constexpr LanguageConfig LANGUAGES[] = {
    {Language::English, "English", &StringConfig::English, "en", "txt_optionsLanguageEnglish", true},
    {Language::French, "French", &StringConfig::French, "fr", "txt_optionsLanguageFrench", true},
    {Language::Italian, "Italian", &StringConfig::Italian, "it", "txt_optionsLanguageItalian"},
    {Language::German, "German", &StringConfig::German, "de", "txt_optionsLanguageGerman"},
    {Language::Spanish, "Spanish", &StringConfig::Spanish, "es", "txt_optionsLanguageSpanish"},
    {Language::PortugueseBrazil, "PortugueseBrazil", &StringConfig::PortugueseBrazil, "pt",
     "txt_optionsLanguagePortugueseBrazil"},
};

template<class Visitor> void StringConfig::Fields(Visitor& field) {
    field("Key", Key);
    for (const LanguageConfig& language : LANGUAGES) field(language.Name, this->*language.Text);
}

class StringDatabase {
public:
    const StringConfig& GetStringConfig(std::string_view key) const; // returns an invalid config if the key is unknown
    const std::vector<StringConfig>& All() const { return _stringConfig; }
    void Add(StringConfig config);

    template<class Visitor> void Fields(Visitor& field) { field("_stringConfig", _stringConfig); }
    void AfterReading();

private:
    std::vector<StringConfig> _stringConfig;
    std::unordered_map<std::string_view, size_t> _indexByKey; // its keys are views into _stringConfig
    bool _isParsed = false;
};

class LocalizationManager : public Tracked {
public:
    explicit LocalizationManager(const StringDatabase* strings = nullptr);

    enum Language Language() const { return _language; }
    void SetLanguage(enum Language language);
    Event<enum Language> LanguageChangedEvent;

    std::string GetString(std::string_view key) const { return GetString(key, _language); }
    std::string GetString(std::string_view key, enum Language language) const;
    // Translates arguments that are text keys themselves.
    std::string GetString(std::string_view key, std::span<const TextArg> args) const;
    std::string GetString(std::string_view key, std::initializer_list<TextArg> args) const {
        return GetString(key, std::span(args.begin(), args.size()));
    }
    std::vector<TextArg> GetLocalizedArgs(std::span<const TextArg> args) const;
    bool HasString(std::string_view key) const;
    static const std::string& GetLongest(const StringConfig& sc);

    static constexpr enum Language DEFAULT_LANGUAGE = Language::English;
    static enum Language GetDefaultLanguage(); // the device's language, or English if the game doesn't have it

private:
    const StringDatabase* _strings;
    enum Language _language;
};

struct TimeUtil {
    static constexpr DateTime InvalidDate = DateTime::Min();

    // Returns a text such as "1d 2h", with at most componentsMax parts.
    static std::string FormatTime(const LocalizationManager& localizationManager, float secondsTotal,
                                  int componentsMax);
    static DateTime Parse(std::string_view dateStr, DateTime defaultDate);
    static std::string Format(DateTime date); // yyyy-MM-ddTHH:mm:ssZ
};

}
