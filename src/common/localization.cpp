#include "common/localization.h"

#include "common/enum_util.h"

#include <cstdio>
#include <cstdlib>

namespace tidewake {

namespace {
using AnyLanguage = Language; // for LocalizationManager, where the member Language() hides the enum
const StringConfig INVALID;
const std::string EMPTY;

const LanguageConfig* Find(Language language) { // null for Language::Debug
    auto found = std::ranges::find(LANGUAGES, language, &LanguageConfig::Language);
    return found == std::end(LANGUAGES) ? nullptr : found;
}
static_assert(std::size(LANGUAGES) + 1 == EnumUtil::Values<Language>().size(),
              "Each language needs a row in LANGUAGES");
}

const std::string& StringConfig::Get(Language lang) const {
    const LanguageConfig* language = Find(lang);
    return language ? this->*language->Text : EMPTY;
}

void StringConfig::Add(Language lang, std::string txt) {
    if (const LanguageConfig* language = Find(lang)) this->*language->Text = std::move(txt);
}

const StringConfig& StringDatabase::GetStringConfig(std::string_view key) const {
    if (!_isParsed) LogWarning("StringConfig database hasn't been parsed yet");
    auto found = _indexByKey.find(key);
    return found == _indexByKey.end() ? INVALID : _stringConfig[found->second];
}

void StringDatabase::Add(StringConfig config) {
    _stringConfig.push_back(std::move(config));
    AfterReading(); // rebuilds the index, whose keys point into the vector
}

void StringDatabase::AfterReading() {
    _indexByKey.clear();
    for (size_t i = 0; i < _stringConfig.size(); ++i) _indexByKey[_stringConfig[i].Key] = i;
    _indexByKey.erase("");
    _isParsed = true;
}

LocalizationManager::LocalizationManager(const StringDatabase* strings)
    : _strings(strings)
    , _language(GetDefaultLanguage()) {}

void LocalizationManager::SetLanguage(enum Language language) {
    if (language == _language) return;
    _language = language;
    LanguageChangedEvent.Raise(language);
}

enum Language LocalizationManager::GetDefaultLanguage() {
    std::string device;
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && device.empty()) device = value;
    for (const LanguageConfig& language : LANGUAGES)
        if (device.starts_with(language.DeviceCode)) return language.Language;
    if (!device.empty() && !device.starts_with("C") && !device.starts_with("POSIX"))
        LogInformation(device + " device language not supported. Using English as default");
    return DEFAULT_LANGUAGE;
}

const std::string& LocalizationManager::GetLongest(const StringConfig& sc) {
    const std::string* longest = &EMPTY;
    for (AnyLanguage language : EnumUtil::Values<AnyLanguage>())
        if (const std::string& text = sc.Get(language); Utf16Length(text) > Utf16Length(*longest)) longest = &text;
    return *longest;
}

bool LocalizationManager::HasString(std::string_view key) const {
    return _strings && !key.empty() && _strings->GetStringConfig(key).IsValid();
}

std::string LocalizationManager::GetString(std::string_view key, enum Language language) const {
    if (key.empty()) return {};
    if (HasString(key)) {
        const StringConfig& config = _strings->GetStringConfig(key);
        if (language == AnyLanguage::Debug) return GetLongest(config);
        const std::string& text = config.Get(language);
        return text.empty() ? config.English : text;
    }
    if (key.starts_with("txt_")) LogWarning("Missing localized string : " + std::string(key));
    return std::string(key);
}

std::string LocalizationManager::GetString(std::string_view key, std::span<const TextArg> args) const {
    if (key.empty()) return {};
    std::vector<TextArg> translated(args.begin(), args.end());
    for (TextArg& arg : translated)
        if (arg.MayBeKey() && HasString(arg.Text())) arg = GetString(arg.Text());
    return FormatText(GetString(key), translated);
}

std::vector<TextArg> LocalizationManager::GetLocalizedArgs(std::span<const TextArg> args) const {
    std::vector<TextArg> translated(args.begin(), args.end());
    for (TextArg& arg : translated)
        if (arg.MayBeKey()) arg = GetString(arg.Text());
    return translated;
}

std::string TimeUtil::FormatTime(const LocalizationManager& localizationManager, float secondsTotal,
                                 int componentsMax) {
    struct Part {
        const char* Key;
        double Seconds;
    };
    static constexpr Part PARTS[] = {
        {"txt_timeDays", 86400}, {"txt_timeHours", 3600}, {"txt_timeMinutes", 60}, {"txt_timeSeconds", 1}};
    std::string text;
    int count = 0;
    double rest = secondsTotal;
    for (const Part& part : PARTS) {
        double number = std::floor(rest / part.Seconds);
        rest = std::fmod(rest, part.Seconds);
        bool days = part.Seconds == 86400, seconds = part.Seconds == 1;
        if ((number > 0 && (days || count < componentsMax)) || (seconds && number == 0 && count == 0)) {
            text += localizationManager.GetString(part.Key, {int64_t(number)});
            ++count;
        }
    }
    return StringUtil::Trim(text); // each part may end in a space
}

DateTime TimeUtil::Parse(std::string_view dateStr, DateTime defaultDate) {
    std::string text(dateStr);
    int year, month, day, hour = 0, minute = 0, used = 0;
    double second = 0;
    DateTime date = defaultDate;
    int fields = std::sscanf(text.c_str(), "%4d-%2d-%2d%*[T ]%2d:%2d:%9lf%n", &year, &month, &day, &hour, &minute,
                             &second, &used);
    bool inRange = fields >= 3 && year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= 31 &&
                   hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 61;
    if (inRange && (fields == 6 || text.size() == 10)) {
        date = DateTime::FromDate(year, month, day, hour, minute).AddSeconds(second);
        int offsetHours = 0, offsetMinutes = 0;
        char sign = 0;
        if (std::sscanf(text.c_str() + used, "%c%2d:%2d", &sign, &offsetHours, &offsetMinutes) == 3 &&
            (sign == '+' || sign == '-'))
            date = date.AddSeconds((sign == '+' ? -1 : 1) * (offsetHours * 3600 + offsetMinutes * 60));
    }
    if (DateTime::LATEST - date.Ticks < TICKS_PER_SECOND) return DateTime::Max();
    return date.Ticks < TICKS_PER_SECOND ? DateTime::Min() : date;
}

std::string TimeUtil::Format(DateTime date) {
    auto f = date.Split();
    char text[64];
    std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02dZ", f.Year, f.Month, f.Day, f.Hour, f.Minute,
                  f.Second);
    return text;
}

}
