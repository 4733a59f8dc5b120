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

    // It can't be read or written now, whatever was asked: the disk is full, closed to writing or broken, or another
    // program holds the file.
    struct Unavailable : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    Database() : Database(":memory:") {}
    // One in a file, with what SQLite keeps beside it.
    explicit Database(const std::filesystem::path& file);

    // Runs one statement and returns its rows. One that writes has to be part of a transaction.
    std::vector<Row> run(std::string_view statement, const Row& parameters = {});
    std::int64_t lastInsertedId() const;

    // All that it holds, to take the place of what another one holds.
    std::string copy();
    void load(std::string copy);
    // What `work` changes in the rows, to be done once more in another one that held the same. Empty when it is
    // nothing.
    std::string changesOf(const std::function<void()>& work);
    void apply(const std::string& changes);

protected:
    // Everything that `work` writes, or nothing when it throws.
    void atomically(const std::function<void()>& work);

private:
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> handle;
};
