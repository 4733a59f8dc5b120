#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// One SQLite file. Values reach a statement only as parameters.
class Database {
public:
    struct Blob {
        std::string bytes;
    };
    using Value = std::variant<std::int64_t, std::string, Blob>;
    using Row = std::vector<Value>;

    explicit Database(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // Runs one statement and returns its rows.
    std::vector<Row> run(std::string_view statement, const Row& parameters = {});
    std::int64_t lastInsertedId() const;

    // Everything that `work` writes is stored, or nothing when it throws.
    void transaction(const std::function<void()>& work);

private:
    sqlite3* handle = nullptr;
};
