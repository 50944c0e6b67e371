// What the servers keep: one SQLite file. What is changed is there however the program ends; a Keeper brings it to the
// disk, so that no power cut makes a lie of what a server has said.
#pragma once

#include "engine/standard.h"

#include <stdexcept>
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

// What is asked of the database: always a constant, so the compiler refuses a text that is put together. It also
// refuses what would go wrong as soon as a table gets one more column.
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
    explicit Store(const std::string& path); // throws a StoreError that tells a person what to do
    ~Store();

    // Values take the places of the question marks, so that no text can change what is asked.
    std::vector<Row> Select(Query query, std::initializer_list<Value> values = {});
    int Change(Query query, std::initializer_list<Value> values = {}); // rows that changed

    // All or nothing, from the first change on: who only reads locks nobody out. Inside another one it is a part of
    // that.
    template<class Action> auto Together(Action action) {
        if (std::exchange(_isTogether, true)) return action();
        struct End {
            Store& In;
            ~End() { In.Undo(); } // what is not kept by then
        } end{*this};
        if constexpr (std::is_void_v<decltype(action())>) {
            action();
            Keep();
        } else {
            auto result = action();
            Keep();
            return result;
        }
    }

    // Rows that have changed so far. Nothing of a player's changes without his id among the values: whoever tells him
    // something waits until the last change that names him is kept, and has nothing else to think of.
    uint64_t Changes() const;
    uint64_t LastChangeOf(const std::string& name) const; // 0: it is kept
    void ForgetChanges(uint64_t kept);

    void CopyTo(const std::string& path); // all of it, or nothing and an exception

    // A random text of this installation, drawn when it is first asked for.
    std::string Secret(const std::string& name);

private:
    void Open(const std::string& path);
    void Close();
    void Run(const char* sql);
    bool HasChanges() const; // that are not kept yet
    void Keep();
    void Undo() noexcept;
    sqlite3_stmt* Bind(Query query, std::initializer_list<Value> values);
    [[noreturn]] void Fail(const char* sql) const;

    sqlite3* _database = nullptr;
    bool _isTogether = false;
    std::unordered_map<std::string, uint64_t> _lastChanges;     // that are not kept, by each text among their values
    std::unordered_map<const char*, sqlite3_stmt*> _statements; // by the address of their text, which is constant
};

}
