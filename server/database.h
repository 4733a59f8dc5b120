#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <stdexcept>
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

    // The file's contents are broken.
    struct Damaged : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    // It can't be read or written now, whatever was asked: its disk is full, closed to writing or broken, or another
    // program holds it.
    struct Unavailable : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    // A file that holds nothing of worth makes way for a new one when it is damaged, and stays beside it.
    enum class Worth { much, little };
    explicit Database(const std::filesystem::path& file, Worth worth = Worth::much);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // Runs one statement and returns its rows.
    std::vector<Row> run(std::string_view statement, const Row& parameters = {});
    std::int64_t lastInsertedId() const;

    // Everything that `work` writes is stored, or nothing when it throws.
    void transaction(const std::function<void()>& work);

    // Whole, or not at all: then an earlier copy stays, and nothing takes its room.
    void copyTo(const std::filesystem::path& file);
    // From then on the file itself holds all that it did until now, whatever becomes of the parts beside it.
    void gather();
    // Whether nobody has taken away a part of it.
    bool isComplete() const;
    // Goes on there, with all that it holds.
    void moveTo(const std::filesystem::path& file);
    // What is left of a database makes way, and stays beside it as FILE.damaged, the next one as FILE.damaged-2. When
    // there are `mostAside`, only the last of them gives way.
    static void moveAside(const std::filesystem::path& file);
    static constexpr int mostAside = 5;

private:
    sqlite3* handle = nullptr;
};
