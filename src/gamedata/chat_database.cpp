#include "gamedata/chat_database.h"

#include "gamedata/authoring/csv_data.h"

namespace tidewake {

void ChatDatabase::ParseConfig(const CSVData& sheet) {
    for (int line = 0; line < sheet.Count(); ++line) _rows.push_back({sheet.GetString(line, "Id")});
}

}
