#include "data/authoring/csv_data.h"

#include "engine/text/font.h"

#include <charconv>

namespace tidewake {

namespace {

std::vector<std::string> Split(std::string_view text, char delimiter) {
    std::vector<std::string> parts;
    while (true) {
        size_t end = text.find(delimiter);
        parts.emplace_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

template<class T> std::optional<T> Parse(std::string_view text) {
    if constexpr (std::is_same_v<T, bool>) {
        auto is = [text](std::string_view word) {
            return std::ranges::equal(text, word, {}, [](char c) { return std::tolower(uint8_t(c)); });
        };
        if (is("true")) return true;
        if (is("false")) return false;
        return std::nullopt;
    } else {
        T number{};
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
        if (!std::isfinite(double(number))) return std::nullopt; // from_chars accepts "nan" and "inf"
        return number;
    }
}

bool IsUtf8(std::string_view text) {
    while (!text.empty())
        if (NextCharacter(text) == 0xFFFD) return false;
    return true;
}

// Returns both ends of a range such as "2..70"; nullopt if the cell is not a range.
std::optional<std::pair<int, int>> Range(std::string_view cell) {
    size_t dots = cell.find("..");
    if (dots == cell.npos) return std::nullopt;
    auto first = Parse<int>(cell.substr(0, dots)), last = Parse<int>(cell.substr(dots + 2));
    if (!first || !last || *first > *last || *last - *first > 1000) return std::nullopt;
    return std::pair(*first, *last);
}

}

CSVData::CSVData(std::string_view text, char split, std::string file) : _file(std::move(file)) {
    int lineNumber = 0;
    bool ended = false;
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3); // the byte order mark that some editors write
    for (std::string& line : Split(text, '\n')) {
        ++lineNumber;
        if (!IsUtf8(line)) {
            _errors.push_back(_file + ":" + std::to_string(lineNumber) +
                              ": the text is not UTF-8. Save the file as UTF-8");
            break;
        }
        if (line.starts_with("<<<<<<<")) { // a merge conflict in git, which can start at the first line
            _errors.push_back(
                _file + ":" + std::to_string(lineNumber) +
                ": an update has changed the same rows as you. From here to >>>>>>>, keep the rows that you "
                "want, delete the lines that begin with <<<, === or >>>, and then type: git add data");
            break;
        }
        std::erase(line, '\r');
        std::vector<std::string> cells = Split(line, split);
        if (lineNumber == 1) {
            _columns = std::move(cells);
            _isRead.resize(_columns.size());
            continue;
        }
        ended |= cells.size() < _columns.size() || (_columns.size() == 1 && cells[0].empty());
        if (!ended) {
            _data.push_back({lineNumber, std::move(cells)});
        } else if (line.find_first_not_of(" \t") != line.npos) {
            _errors.push_back(_file + ":" + std::to_string(lineNumber) +
                              ": the row has fewer cells than the first line, or follows an empty line");
            break;
        }
    }
}

int CSVData::Column(std::string_view field) const {
    auto found = std::find(_columns.rbegin(), _columns.rend(), field); // the last column if the name occurs twice
    int column = int(_columns.rend() - found) - 1;
    if (column >= 0) _isRead[size_t(column)] = true;
    return column;
}

void CSVData::RefuseUnread() const {
    for (size_t column = 0; Count() && column < _columns.size(); ++column)
        if (!_isRead[column] && _columns[column] != "Note") AddError(-1, "unknown column '" + _columns[column] + "'");
}

std::string CSVData::Place(int line) const {
    return _file + ":" + std::to_string(line >= 0 && line < Count() ? _data[size_t(line)].Line : 1);
}

std::string CSVData::GetString(int line, std::string_view field) const {
    int column = Column(field);
    if (column >= 0 && line >= 0 && line < Count()) return _data[size_t(line)].Cells[size_t(column)];
    AddError(line, column < 0 ? "there is no column '" + std::string(field) + "'" : "there is no such row");
    return {};
}

std::vector<std::string> CSVData::GetListString(int line, std::string_view field, char delimiter) const {
    std::string cell = GetString(line, field);
    return cell.empty() ? std::vector<std::string>() : Split(cell, delimiter);
}

template<class T> std::optional<T> CSVData::Parsed(int line, std::string_view field) const {
    return HasField(field) ? Parse<T>(GetString(line, field)) : std::nullopt;
}

template<class T> T CSVData::Required(int line, std::string_view field, const char* kind) const {
    if (auto value = Parsed<T>(line, field)) return *value;
    std::string cell = GetString(line, field);
    if (HasField(field)) AddError(line, "'" + cell + "' in column " + std::string(field) + " is not a " + kind);
    return {};
}

int CSVData::GetInt(int line, std::string_view field) const { return Required<int>(line, field, "whole number"); }

std::vector<int> CSVData::GetListInt(int line, std::string_view field, char delimiter) const {
    std::vector<int> numbers;
    for (const std::string& part : GetListString(line, field, delimiter)) {
        if (auto number = Parse<int>(part))
            numbers.push_back(*number);
        else
            AddError(line, "'" + part + "' in column " + std::string(field) + " is not a whole number");
    }
    return numbers;
}

float CSVData::GetFloat(int line, std::string_view field) const {
    return Required<float>(line, field, "number such as 2.5");
}

bool CSVData::GetBool(int line, std::string_view field) const {
    return (!HasField(field) || !GetString(line, field).empty()) &&
           Required<bool>(line, field, "valid choice: write True or False");
}
bool CSVData::TryGetBool(int line, std::string_view field, bool def) const {
    return Parsed<bool>(line, field).value_or(def);
}

std::string CSVData::GetReferenceIfAny(int line, std::string_view field, const char* table) const {
    std::string id = GetString(line, field);
    if (!id.empty()) _references.push_back({Place(line), table, id});
    return id;
}

std::string CSVData::GetReference(int line, std::string_view field, const char* table) const {
    std::string id = GetReferenceIfAny(line, field, table);
    if (id.empty()) AddError(line, "column " + std::string(field) + " is empty");
    return id;
}

std::vector<std::string> CSVData::GetReferences(int line, std::string_view field, const char* table) const {
    std::vector<std::string> ids = GetListString(line, field);
    for (const std::string& id : ids) _references.push_back({Place(line), table, id});
    return ids;
}

std::optional<GoodsItem> CSVData::GetGoods(int line, const std::string& field) const {
    if (GetString(line, field + "GoodsType").empty()) return std::nullopt;
    auto type = GetEnum(line, field + "GoodsType", GoodsType::Bait);
    std::string id = GetString(line, field + "GoodsId");
    const char* table = "Gear";
    switch (type) {
    case GoodsType::Loot:
    case GoodsType::License: table = nullptr; break;
    case GoodsType::Bait: table = "Bait"; break;
    case GoodsType::PowerUp: table = "PowerUp"; break;
    case GoodsType::AdPlacement: table = "AdPlacement"; break;
    case GoodsType::Chest: table = "Chest"; break;
    default: break;
    }
    if (table) GetReference(line, field + "GoodsId", table);
    GoodsItem item = GoodsFactory::Create(type, id, GetInt(line, field + "Amount"));
    if (item.ID == 0) AddError(line, "there is no item '" + id + "' of this type");
    return item;
}

void CSVData::Expand() {
    std::vector<Row> rows;
    for (const Row& row : _data) {
        auto ranged = std::ranges::find_if(row.Cells, [](const std::string& cell) { return Range(cell).has_value(); });
        if (ranged == row.Cells.end()) {
            rows.push_back(row);
            continue;
        }
        auto [first, last] = *Range(*ranged);
        for (int number = first; number <= last; ++number)
            rows.emplace_back(row).Cells[size_t(ranged - row.Cells.begin())] = std::to_string(number);
    }
    _data = std::move(rows);

    for (int line = 0; line < Count(); ++line) {
        std::string error;
        auto names = [&](std::string_view name) {
            return HasField(name) ? std::optional(GetString(line, name)) : std::nullopt;
        };
        for (std::string& cell : _data[size_t(line)].Cells) cell = FillFormulas(cell, names, error);
        if (!error.empty()) AddError(line, error);
    }
}

}
