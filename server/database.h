#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// An SQLite database, as a rule in memory. Values reach a statement only as parameters.
class Database {
public:
    struct Blob {
        std::string bytes;
    };
    using Value = std::variant<std::int64_t, std::string, Blob>;
    using Row = std::vector<Value>;

    // Thrown if the database can't be read or written at the moment, whatever the statement: the disk is full,
    // read-only or broken, or another program has locked the file.
    struct Unavailable : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    Database() : Database(":memory:") {}
    // Opens a database in a file. SQLite may keep a journal beside it.
    explicit Database(const std::filesystem::path& file);

    // Runs one statement and returns its rows. A statement that writes has to be part of a transaction.
    std::vector<Row> run(std::string_view statement, const Row& parameters = {});
    std::int64_t lastInsertedId() const;

    // copy() returns the whole content. load() replaces the whole content with such a copy.
    std::string copy();
    void load(std::string copy);
    // Runs `work` and returns its changes to the rows, which apply() repeats in another database that had the same
    // content. Empty if nothing has changed.
    std::string changesOf(const std::function<void()>& work);
    void apply(const std::string& changes);

protected:
    // Stores everything that `work` writes, or nothing if it throws.
    void atomically(const std::function<void()>& work);

private:
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> handle;
};
