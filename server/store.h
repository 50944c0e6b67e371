// The servers' data, in one SQLite file. Changes survive a crash; a DiskSync syncs them to disk before players are told
// of them, so that they survive a power cut, too.
#pragma once

#include "engine/standard.h"

#include <stdexcept>
#include <stop_token>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

namespace tidewake::server {

struct StoreError : std::runtime_error {
    using runtime_error::runtime_error;
};

// A number or a text. Texts may hold any bytes.
struct Value : std::variant<int64_t, std::string> {
    template<std::integral T> Value(T number) : variant(int64_t(number)) {}
    Value(std::string text) : variant(std::move(text)) {}
    Value(const char* text) : variant(std::string(text)) {}
};

// An SQL statement. It must be a constant, so that SQL assembled at run time doesn't compile. Statements that would go
// wrong as soon as a table gets another column don't compile either.
struct Query {
    consteval Query(const char* sql) : Sql(sql) {
        std::string_view text = sql;
        if (text.starts_with("INSERT") && text[text.find(' ', text.find(" INTO ") + 6) + 1] != '(')
            throw "an INSERT names its columns";
        if (text.find("OR REPLACE") != text.npos)
            throw "ON CONFLICT DO UPDATE keeps the columns that it does not name, OR REPLACE empties them";
    }
    const char* const Sql;
};

class Row {
public:
    const std::string& Text(size_t column) const { return _cells[column]; }
    int64_t Number(size_t column) const { return std::strtoll(_cells[column].c_str(), nullptr, 10); }

private:
    friend class Store;
    std::vector<std::string> _cells;
};

class Store {
public:
    // Throws a StoreError that says what to do. Requesting "end" interrupts the check of the database, which takes long
    // if the database is large.
    explicit Store(const std::string& path, std::stop_token end = {});
    ~Store();

    // The values are bound to the question marks, so that no text can change the statement.
    std::vector<Row> Select(Query query, std::initializer_list<Value> values = {});
    int Change(Query query, std::initializer_list<Value> values = {}); // returns how many rows changed

    // Runs the action in one transaction. The transaction begins with the first change, so that reading doesn't lock
    // out other connections. Nested calls join it.
    template<class Action> auto InTransaction(Action action) {
        if (std::exchange(_isInTransaction, true)) return action();
        struct End {
            Store& In;
            ~End() { In.Rollback(); } // rolls back what is not committed by then
        } end{*this};
        if constexpr (std::is_void_v<decltype(action())>) {
            action();
            Commit();
        } else {
            auto result = action();
            Commit();
            return result;
        }
    }

    // Counts changed rows. Every query that changes a player's data must have the player's id among its values: replies
    // to that player wait until the last such change is on disk.
    uint64_t Changes() const;
    // Returns the number of the last change that has this text, such as a player's id, among its values, or 0 if that
    // change is on disk.
    uint64_t LastChangeOf(const std::string& name) const;
    void ForgetChanges(uint64_t kept);

    void CopyTo(const std::string& path, std::stop_token end = {}); // makes a complete copy, or throws

    // A random string that is created on first use and then stays the same for this installation.
    std::string Secret(const std::string& name);

private:
    void Open(const std::string& path, const std::stop_token& end);
    void Close();
    void Run(const char* sql);
    bool HasChanges() const; // true if changes are not committed yet
    void Commit();
    void Rollback() noexcept;
    sqlite3_stmt* Bind(Query query, std::initializer_list<Value> values);
    [[noreturn]] void Fail(const char* sql) const;

    sqlite3* _database = nullptr;
    bool _isInTransaction = false;
    // Maps each text among the values of changes, such as a player's id, to the number of the latest change that
    // contains it. Changes that are on disk are removed from this map.
    std::unordered_map<std::string, uint64_t> _lastChanges;
    std::unordered_map<const char*, sqlite3_stmt*> _statements; // by the address of their text, which is constant
};

}
