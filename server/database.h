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

    // Runs one statement and returns its rows.
    std::vector<Row> run(std::string_view statement, const Row& parameters = {});
    std::int64_t lastInsertedId() const;

    // Everything that `work` writes is stored, or nothing when it throws.
    void transaction(const std::function<void()>& work);

    // Writes all that it holds to another file. When that fails, a file that was there before stays as it was, and an
    // unfinished one takes up no room.
    void copyTo(const std::filesystem::path& file);
    // Brings into the file itself what SQLite still keeps in the parts beside it: should those get lost, it has all
    // that was written until now.
    void gather();
    // Whether its file and all parts beside it are still there: somebody may delete one while the server runs.
    bool isComplete();
    // Writes all that it holds to its place anew, and goes on with that file.
    void writeAnew();
    // What is left of a database makes way, and stays beside it as FILE.damaged, the next one as FILE.damaged-2. When
    // there are `mostAside`, only the last of them gives way.
    static void moveAside(const std::filesystem::path& file);
    static constexpr int mostAside = 5;

private:
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> handle;
};
