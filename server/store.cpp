#include "server/store.h"

#include "common/hashing.h"
#include "engine/device/files.h"
#include "engine/log.h"

#include <filesystem>
#include <sqlite3.h>

namespace tidewake::server {

namespace {

// Migrations. Each database runs every step once, in this order, and stores how many it has run. To save something new,
// add a step at the end, such as "ALTER TABLE players ADD COLUMN pet INTEGER NOT NULL DEFAULT 0", and read and write it
// in game/profile.cpp. Never change an existing step: players' databases have already run it.
constexpr const char* STEPS[] = {
    // The first servers didn't count steps, so a database may already have some or all of these tables.
    R"(
CREATE TABLE IF NOT EXISTS secrets (name TEXT PRIMARY KEY, value TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS users (
  uid TEXT PRIMARY KEY, name TEXT NOT NULL DEFAULT '', avatar TEXT NOT NULL DEFAULT '',
  first_login TEXT NOT NULL, last_login TEXT NOT NULL, xp INTEGER NOT NULL DEFAULT 0, tags TEXT NOT NULL DEFAULT '',
  platform TEXT NOT NULL DEFAULT '', version TEXT NOT NULL DEFAULT '', device_token TEXT NOT NULL DEFAULT '',
  last_stage TEXT NOT NULL DEFAULT '');
CREATE TABLE IF NOT EXISTS owed_xp (uid TEXT PRIMARY KEY, xp INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS accounts (uid TEXT PRIMARY KEY, display_name TEXT NOT NULL DEFAULT '');
CREATE TABLE IF NOT EXISTS providers (
  provider TEXT NOT NULL, key TEXT NOT NULL, uid TEXT NOT NULL, salt TEXT NOT NULL DEFAULT '', password TEXT NOT NULL DEFAULT '',
  PRIMARY KEY (provider, key));
CREATE TABLE IF NOT EXISTS resets (code TEXT PRIMARY KEY, email TEXT NOT NULL, expires INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, uid TEXT NOT NULL, kind TEXT NOT NULL, made INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS sessions_of_user ON sessions (uid, kind, made);
CREATE TABLE IF NOT EXISTS admissions (
  client_id INTEGER PRIMARY KEY, uid TEXT NOT NULL, room TEXT NOT NULL, stage TEXT NOT NULL, expires INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS players (
  uid TEXT PRIMARY KEY, bait INTEGER NOT NULL, multiplier INTEGER NOT NULL, boat INTEGER NOT NULL, fisher INTEGER NOT NULL,
  gloves INTEGER NOT NULL, hat INTEGER NOT NULL, reel INTEGER NOT NULL, rod INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS goods (
  uid TEXT NOT NULL, type INTEGER NOT NULL, id INTEGER NOT NULL, amount INTEGER NOT NULL, PRIMARY KEY (uid, type, id));
CREATE TABLE IF NOT EXISTS kits (
  id INTEGER PRIMARY KEY AUTOINCREMENT, uid TEXT NOT NULL, gear INTEGER NOT NULL, effects TEXT NOT NULL, attributes INTEGER NOT NULL);
CREATE INDEX IF NOT EXISTS kits_of_user ON kits (uid);
CREATE TABLE IF NOT EXISTS kit_offers (uid TEXT NOT NULL, product INTEGER NOT NULL, kit INTEGER NOT NULL, day INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS ad_views (
  uid TEXT NOT NULL, placement INTEGER NOT NULL, day INTEGER NOT NULL, views INTEGER NOT NULL, PRIMARY KEY (uid, placement, day));
CREATE TABLE IF NOT EXISTS check_ins (uid TEXT PRIMARY KEY, day INTEGER NOT NULL, streak INTEGER NOT NULL, days INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS chest_slots (
  uid TEXT NOT NULL, slot INTEGER NOT NULL, chest INTEGER NOT NULL, status INTEGER NOT NULL, unlock_time INTEGER NOT NULL,
  PRIMARY KEY (uid, slot));
CREATE TABLE IF NOT EXISTS chest_counts (uid TEXT PRIMARY KEY, overflow INTEGER NOT NULL, rewards INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS missions (
  uid TEXT NOT NULL, mission INTEGER NOT NULL, day INTEGER NOT NULL, redeemed INTEGER NOT NULL, progress INTEGER NOT NULL,
  PRIMARY KEY (uid, mission, day));
CREATE TABLE IF NOT EXISTS tutorials (uid TEXT PRIMARY KEY, states INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS fish_book (
  uid TEXT NOT NULL, species INTEGER NOT NULL, scale INTEGER NOT NULL, count INTEGER NOT NULL, level INTEGER NOT NULL,
  PRIMARY KEY (uid, species));
CREATE TABLE IF NOT EXISTS collections (
  uid TEXT NOT NULL, stage TEXT NOT NULL, collection INTEGER NOT NULL, rating INTEGER NOT NULL, PRIMARY KEY (uid, stage, collection));
CREATE TABLE IF NOT EXISTS friends (uid TEXT NOT NULL, friend TEXT NOT NULL, PRIMARY KEY (uid, friend));
CREATE TABLE IF NOT EXISTS aliases (alias TEXT PRIMARY KEY, uid TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS scores (board TEXT NOT NULL, uid TEXT NOT NULL, score INTEGER NOT NULL, PRIMARY KEY (board, uid));
CREATE INDEX IF NOT EXISTS scores_by_place ON scores (board, score DESC, uid);
CREATE TABLE IF NOT EXISTS score_counts (
  board TEXT NOT NULL, score INTEGER NOT NULL, players INTEGER NOT NULL, PRIMARY KEY (board, score)) WITHOUT ROWID;
CREATE TRIGGER IF NOT EXISTS score_comes AFTER INSERT ON scores BEGIN
  INSERT INTO score_counts VALUES (new.board, new.score, 1) ON CONFLICT DO UPDATE SET players = players + 1; END;
CREATE TRIGGER IF NOT EXISTS score_goes AFTER DELETE ON scores BEGIN
  UPDATE score_counts SET players = players - 1 WHERE board = old.board AND score = old.score; END;
CREATE TABLE IF NOT EXISTS inbox (
  id TEXT PRIMARY KEY, uid TEXT NOT NULL, sender TEXT NOT NULL, title TEXT NOT NULL, body TEXT NOT NULL, body_args TEXT NOT NULL,
  data TEXT NOT NULL, is_open INTEGER NOT NULL DEFAULT 0, creation TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS push_messages (uid TEXT NOT NULL, data TEXT NOT NULL, time INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS analytics (id INTEGER PRIMARY KEY, event TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS feedback (uid TEXT NOT NULL, time INTEGER NOT NULL, sentiment TEXT NOT NULL, comments TEXT NOT NULL, screenshot TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS reports (uid TEXT NOT NULL, reporter TEXT NOT NULL, reason INTEGER NOT NULL, time INTEGER NOT NULL);
INSERT OR IGNORE INTO score_counts (board, score, players) SELECT board, score, COUNT(*) FROM scores GROUP BY board, score;
)",
    // Updates score_counts also if a score is changed, not only if it is inserted or deleted.
    R"(
DROP TRIGGER score_comes;
CREATE TRIGGER score_comes AFTER INSERT ON scores BEGIN
  INSERT INTO score_counts (board, score, players) VALUES (new.board, new.score, 1)
  ON CONFLICT DO UPDATE SET players = players + 1; END;
CREATE TRIGGER score_changes AFTER UPDATE ON scores BEGIN
  UPDATE score_counts SET players = players - 1 WHERE board = old.board AND score = old.score;
  INSERT INTO score_counts (board, score, players) VALUES (new.board, new.score, 1)
  ON CONFLICT DO UPDATE SET players = players + 1; END;
)",
    // The gear that each player wears: one row per slot, numbered like its GoodsType. A new slot needs no migration.
    R"(
CREATE TABLE worn (uid TEXT NOT NULL, slot INTEGER NOT NULL, kit INTEGER NOT NULL, PRIMARY KEY (uid, slot));
INSERT INTO worn (uid, slot, kit)
  SELECT uid, 2, boat FROM players UNION ALL SELECT uid, 3, reel FROM players UNION ALL SELECT uid, 4, rod FROM players
  UNION ALL SELECT uid, 5, hat FROM players UNION ALL SELECT uid, 6, fisher FROM players
  UNION ALL SELECT uid, 7, gloves FROM players;
ALTER TABLE players DROP COLUMN boat;
ALTER TABLE players DROP COLUMN fisher;
ALTER TABLE players DROP COLUMN gloves;
ALTER TABLE players DROP COLUMN hat;
ALTER TABLE players DROP COLUMN reel;
ALTER TABLE players DROP COLUMN rod;
)",
    // Chests that wait for a slot are stored as goods.
    R"(
INSERT INTO goods (uid, type, id, amount) SELECT uid, 14, overflow, 1 FROM chest_counts WHERE overflow > 0
  ON CONFLICT DO UPDATE SET amount = amount + 1;
ALTER TABLE chest_counts DROP COLUMN overflow;
)",
    // Crash reports from players' games
    "CREATE TABLE crashes (id INTEGER PRIMARY KEY, time INTEGER NOT NULL, report TEXT NOT NULL)",
    // Only critical hits stun, so gear with effectCritStun gets effectCriticalHit, too.
    R"(
UPDATE kits SET effects = effects || '54500:1 '
  WHERE ' ' || effects LIKE '% 51063:%' AND ' ' || effects NOT LIKE '% 54500:%';
)",
    // Each device asks for its messages every few seconds, so finding its accounts must be quick.
    R"(
CREATE INDEX users_of_device ON users (device_token);
)",
    // Who sent a message, and when the receiver's device fetched it
    R"(
ALTER TABLE push_messages ADD COLUMN sender TEXT NOT NULL DEFAULT '';
ALTER TABLE push_messages ADD COLUMN taken INTEGER NOT NULL DEFAULT 0;
)",
    // The IP addresses from which each player has signed in with their password or set it
    R"(
CREATE TABLE known_addresses (uid TEXT NOT NULL, address TEXT NOT NULL, PRIMARY KEY (uid, address)) WITHOUT ROWID;
CREATE INDEX providers_of_user ON providers (uid);
)",
    // Indexes for finding a player's shop offers and mails quickly
    R"(
CREATE INDEX kit_offers_of_user ON kit_offers (uid);
CREATE INDEX inbox_of_user ON inbox (uid);
)",
    // A friendship has two rows, one for each player. The new column is_chosen is true if the row's player has chosen
    // the friend, and false if only the friend has added the player. In existing friendships, the older row belongs to
    // the player who added the other one. The new table stores which friends each player has removed.
    R"(
ALTER TABLE friends ADD COLUMN is_chosen INTEGER NOT NULL DEFAULT 0;
UPDATE friends SET is_chosen = 1 WHERE NOT EXISTS
  (SELECT 1 FROM friends other WHERE other.uid = friends.friend AND other.friend = friends.uid AND other.rowid < friends.rowid);
CREATE TABLE removed_friends (uid TEXT NOT NULL, friend TEXT NOT NULL, PRIMARY KEY (uid, friend)) WITHOUT ROWID;
CREATE INDEX push_messages_of_user ON push_messages (uid);
)",
    // The room that each player is in, so that friends meet again after the server has restarted.
    R"(
CREATE TABLE present (uid TEXT PRIMARY KEY, room TEXT NOT NULL, stage TEXT NOT NULL) WITHOUT ROWID;
)",
    // Characters are no longer for sale. Players keep the character that they wear. All other characters that they own,
    // and a copy of the worn one, become costumes of the same rarity (fisherOtter to fisherDragon), with the same
    // levels.
    // Simulated players now get random ids, like real players. Their old ids consisted of the level that their stage
    // required, and a number. The new table "mates" has the stage and number of each simulated player. As some stages
    // have required different levels over time, several old ids can stand for the same stage and number. The table then
    // has only one of these players, if possible one who is somebody's friend.
    // A streak of daily check-ins now begins with 1 instead of 0, because its first day counts, too.
    R"(
INSERT INTO kits (uid, gear, effects, attributes) SELECT kits.uid, gear, effects, attributes FROM kits JOIN worn ON kit = id WHERE slot = 6;
UPDATE kits SET attributes = attributes | 1, gear =
  CASE gear WHEN 36210 THEN 45927 WHEN 54819 THEN 36310 WHEN 35265 THEN 25182 WHEN 29573 THEN 37828 ELSE 8671 END
  WHERE gear IN (10116, 61224, 36210, 54819, 35265, 29573) AND id NOT IN (SELECT kit FROM worn);

CREATE TABLE mates (place INTEGER NOT NULL, number INTEGER NOT NULL, uid TEXT NOT NULL, PRIMARY KEY (place, number));
CREATE TEMP TABLE renamed AS SELECT uid AS old,
  (SELECT group_concat(substr('abcdefghijkmnpqrstuvwxyz23456789', 1 + (random() & 31), 1), '')
   FROM (VALUES (1), (2), (3), (4), (5), (6), (7), (8)) WHERE uid <> '') AS new
  FROM users WHERE uid GLOB 'mate[0-9][0-9]0[0-9]';
INSERT INTO accounts (uid) SELECT new FROM renamed;
INSERT OR IGNORE INTO mates (place, number, uid)
  SELECT (SELECT COUNT(*) FROM (VALUES (6), (12), (19), (27), (32), (39), (44)) WHERE column1 <= substr(old, 5, 2) + 0),
  substr(old, 7) + 0, new FROM renamed ORDER BY old NOT IN (SELECT friend FROM friends);
UPDATE users SET uid = new FROM renamed WHERE uid = old;
UPDATE owed_xp SET uid = new FROM renamed WHERE uid = old;
UPDATE players SET uid = new FROM renamed WHERE uid = old;
UPDATE goods SET uid = new FROM renamed WHERE uid = old;
UPDATE kits SET uid = new FROM renamed WHERE uid = old;
UPDATE worn SET uid = new FROM renamed WHERE uid = old;
UPDATE check_ins SET uid = new FROM renamed WHERE uid = old;
UPDATE chest_slots SET uid = new FROM renamed WHERE uid = old;
UPDATE chest_counts SET uid = new FROM renamed WHERE uid = old;
UPDATE missions SET uid = new FROM renamed WHERE uid = old;
UPDATE fish_book SET uid = new FROM renamed WHERE uid = old;
UPDATE scores SET uid = new FROM renamed WHERE uid = old;
UPDATE friends SET uid = new FROM renamed WHERE uid = old;
UPDATE friends SET friend = new FROM renamed WHERE friend = old;
UPDATE removed_friends SET uid = new FROM renamed WHERE uid = old;
UPDATE removed_friends SET friend = new FROM renamed WHERE friend = old;
UPDATE inbox SET uid = new FROM renamed WHERE uid = old;
UPDATE push_messages SET uid = new FROM renamed WHERE uid = old;
UPDATE reports SET uid = new FROM renamed WHERE uid = old;
DROP TABLE renamed;

UPDATE check_ins SET streak = 1 WHERE streak = 0;
)",
    // Hardly any two fish have the same size, so a leaderboard has nearly as many different scores as players. To find
    // a player's rank quickly, the new table counts the players in each range of 1000 points. Also, rows of
    // score_counts that have no players left are now deleted.
    R"(
DELETE FROM score_counts WHERE players = 0;
CREATE TABLE score_thousands (
  board TEXT NOT NULL, thousand INTEGER NOT NULL, players INTEGER NOT NULL, PRIMARY KEY (board, thousand)) WITHOUT ROWID;
INSERT INTO score_thousands (board, thousand, players)
  SELECT board, score / 1000, SUM(players) FROM score_counts GROUP BY board, score / 1000;
CREATE TRIGGER count_comes AFTER INSERT ON score_counts BEGIN
  INSERT INTO score_thousands (board, thousand, players) VALUES (new.board, new.score / 1000, new.players)
  ON CONFLICT DO UPDATE SET players = players + excluded.players; END;
CREATE TRIGGER count_changes AFTER UPDATE ON score_counts BEGIN
  UPDATE score_thousands SET players = players + new.players - old.players
  WHERE board = new.board AND thousand = new.score / 1000;
  DELETE FROM score_counts WHERE board = new.board AND score = new.score AND players = 0; END;
)",
};

constexpr uint32_t SumOf(std::string_view text) {
    uint32_t sum = 0;
    for (char c : text) sum = sum * 31 + uint8_t(c);
    return sum;
}
// Databases that have run a step never run it again: add another step instead of changing it.
static_assert(SumOf(STEPS[0]) == 748401132);
static_assert(SumOf(STEPS[1]) == 4233667996);
static_assert(SumOf(STEPS[2]) == 221543631);
static_assert(SumOf(STEPS[3]) == 4091702131);
static_assert(SumOf(STEPS[4]) == 2518863014);
static_assert(SumOf(STEPS[5]) == 2070366309);
static_assert(SumOf(STEPS[6]) == 3849963128);
static_assert(SumOf(STEPS[7]) == 343059827);
static_assert(SumOf(STEPS[8]) == 1326679502);
static_assert(SumOf(STEPS[9]) == 1622144544);
static_assert(SumOf(STEPS[10]) == 1660912646);
static_assert(SumOf(STEPS[11]) == 1188909071);
static_assert(SumOf(STEPS[12]) == 1407574403);
static_assert(SumOf(STEPS[13]) == 54126783);
static_assert(std::size(STEPS) == 14, "add a line with any sum for the new step, and the compiler shows the right one");

struct DamageError : StoreError {
    using StoreError::StoreError;
};

}

Store::Store(const std::string& path, std::stop_token end) {
    int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    if (sqlite3_open_v2(path.c_str(), &_database, flags, nullptr) != SQLITE_OK) {
        std::string reason = sqlite3_errmsg(_database);
        sqlite3_close(_database);
        throw StoreError("Cannot open the database " + path + ": " + reason);
    }
    sqlite3_busy_timeout(_database, 2000);
    try {
        Open(path, end);
    } catch (const StoreError& error) {
        Close();
        if (!dynamic_cast<const DamageError*>(&error)) {
            constexpr uintmax_t A_START = 100'000; // bytes that the server needs to start
            std::error_code unknown;
            bool isFull = std::filesystem::space(std::filesystem::path(path).parent_path(), unknown).free < A_START;
            throw StoreError("Cannot use the database " + path + ": " + (isFull ? "the disk is full" : error.what()));
        }
        throw StoreError(
            "The database " + path + " is damaged: " + error.what() +
            "\nTo restore the last daily backup, move every server.db* file out of that folder and rename the "
            "newest copy-*.db there to server.db.");
    }
}

Store::~Store() { Close(); }

void Store::Open(const std::string& path, const std::stop_token& end) {
    auto taken = size_t(Select("PRAGMA user_version")[0].Number(0)); // number of STEPS that this database has run
    if (taken > std::size(STEPS)) {
        // Close the database without merging its log, which belongs to the newer server.
        sqlite3_db_config(_database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
        throw StoreError("it was written by a newer server. Start that one, or give this one another folder with "
                         "--data.\nTo undo the update, move every server.db* file out of the database's folder "
                         "and rename before-update.db there to server.db.");
    }
    Run("PRAGMA journal_mode = WAL");
    // A power cut can't damage the file, but it could undo the latest changes, so a DiskSync syncs them.
    Run("PRAGMA synchronous = NORMAL");
    Run("PRAGMA wal_autocheckpoint = 25000"); // pages, or 100 MB; usually the DiskSync runs a checkpoint much earlier
    {
        std::stop_callback interrupt(end, [this] { sqlite3_interrupt(_database); });
        if (end.stop_requested()) throw StoreError("interrupted");
        if (std::string found = Select("PRAGMA quick_check(1)")[0].Text(0); found != "ok") throw DamageError(found);
    }
    if (taken == std::size(STEPS)) return;
    bool isNew = Select("SELECT 1 FROM sqlite_schema").empty();
    // Save a copy first, so that the operator can go back to the older server. The last daily copy may be hours old.
    try {
        if (!isNew) CopyTo(std::filesystem::path(path).replace_filename("before-update.db"));
    } catch (const std::exception& error) {
        LogError(std::string("Cannot back up the database before this update: ") + error.what());
    }
    Run("BEGIN"); // all steps or none
    for (const char* step : std::span(STEPS).subspan(taken)) Run(step);
    Run(("PRAGMA user_version = " + std::to_string(std::size(STEPS))).c_str());
    Run("COMMIT");
}

void Store::Close() {
    for (auto& [sql, statement] : _statements) sqlite3_finalize(statement);
    sqlite3_close(_database);
}

void Store::Fail(const char* sql) const {
    int code = sqlite3_errcode(_database);
    std::string text = std::string(sqlite3_errmsg(_database)) + " in " + std::string(sql).substr(0, 60);
    if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) throw DamageError(text);
    throw StoreError(text);
}

void Store::Run(const char* sql) {
    if (sqlite3_exec(_database, sql, nullptr, nullptr, nullptr) != SQLITE_OK) Fail(sql);
}

bool Store::HasChanges() const { return !sqlite3_get_autocommit(_database); }

void Store::Commit() {
    if (HasChanges()) Run("COMMIT");
}

// Rolls back the transaction, unless SQLite has already done so, as after some errors such as a full disk.
void Store::Rollback() noexcept {
    _isInTransaction = false;
    if (HasChanges()) sqlite3_exec(_database, "ROLLBACK", nullptr, nullptr, nullptr);
}

sqlite3_stmt* Store::Bind(Query query, std::initializer_list<Value> values) {
    sqlite3_stmt*& statement = _statements[query.Sql];
    if (!statement && sqlite3_prepare_v2(_database, query.Sql, -1, &statement, nullptr) != SQLITE_OK) Fail(query.Sql);
    if (_isInTransaction && !sqlite3_stmt_readonly(statement) && !HasChanges()) Run("BEGIN IMMEDIATE");
    sqlite3_reset(statement);
    int place = 0;
    for (const Value& value : values) {
        ++place;
        if (auto* number = std::get_if<int64_t>(&value))
            sqlite3_bind_int64(statement, place, *number);
        else if (auto* text = std::get_if<std::string>(&value))
            sqlite3_bind_text(statement, place, text->data(), int(text->size()), SQLITE_TRANSIENT);
    }
    return statement;
}

std::vector<Row> Store::Select(Query query, std::initializer_list<Value> values) {
    sqlite3_stmt* statement = Bind(query, values);
    uint64_t before = Changes();
    std::vector<Row> rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            row._cells.emplace_back(text ? text : "", size_t(sqlite3_column_bytes(statement, column)));
        }
    }
    sqlite3_reset(statement);
    if (result != SQLITE_DONE) Fail(query.Sql);
    if (Changes() != before)
        for (const Value& value : values)
            if (auto* name = std::get_if<std::string>(&value); name && !name->empty()) _lastChanges[*name] = Changes();
    return rows;
}

int Store::Change(Query query, std::initializer_list<Value> values) {
    Select(query, values);
    return sqlite3_changes(_database);
}

uint64_t Store::Changes() const { return uint64_t(sqlite3_total_changes64(_database)); }

uint64_t Store::LastChangeOf(const std::string& name) const {
    auto found = _lastChanges.find(name);
    return found == _lastChanges.end() ? 0 : found->second;
}

void Store::ForgetChanges(uint64_t kept) {
    std::erase_if(_lastChanges, [kept](auto& change) { return change.second <= kept; });
}

// Syncs to disk what has been written of a copy so far.
static int SyncCopy(sqlite3* database) {
    sqlite3_file* copy = nullptr; // the third database, after the main and the temporary one
    sqlite3_file_control(database, sqlite3_db_name(database, 2), SQLITE_FCNTL_FILE_POINTER, &copy);
    return copy && copy->pMethods && copy->pMethods->xSync(copy, SQLITE_SYNC_NORMAL | SQLITE_SYNC_DATAONLY);
}

void Store::CopyTo(const std::string& path, std::stop_token end) {
    std::string database = Select("SELECT file FROM pragma_database_list")[0].Text(0), part = path + ".part";
    // Besides the copy itself, the disk must have space for later changes to the database.
    if (std::filesystem::space(database).available < 2 * std::filesystem::file_size(database))
        throw StoreError("the disk is nearly full");
    struct Draft {
        const std::string& Path;
        sqlite3* From;
        std::stop_token End;
        ~Draft() {
            sqlite3_progress_handler(From, 0, nullptr, nullptr);
            Files::Delete(Path);
        }
    } draft{part, _database, std::move(end)};
    Files::Delete(part); // left by a server that was killed
    // Sync the copy in small parts. Otherwise players' changes would wait for the disk until all of a large copy is
    // written. If the handler returns anything but 0, SQLite stops the copy.
    // SQLite calls the handler each time it has run this many of its internal instructions, which write about 1 MB.
    constexpr int A_BIT = 100'000;
    auto sync = [](void* of) {
        auto& [path, from, end] = *static_cast<Draft*>(of);
        return int(end.stop_requested() || SyncCopy(from));
    };
    sqlite3_progress_handler(_database, A_BIT, sync, &draft);
    Change("VACUUM INTO ?", {part});
    std::filesystem::rename(part, path);
}

std::string Store::Secret(const std::string& name) {
    Change("INSERT OR IGNORE INTO secrets (name, value) VALUES (?, ?)", {name, Hashing::RandomText(48)});
    return Select("SELECT value FROM secrets WHERE name = ?", {name})[0].Text(0);
}

}
