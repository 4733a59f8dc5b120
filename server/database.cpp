#include "server/database.h"

#include <sqlite3.h>

#include <memory>

namespace fs = std::filesystem;

namespace {

// What SQLite keeps of a database beside its file belongs to it.
void moveAll(const fs::path& from, const fs::path& to) {
    for (const char* part : {"", "-wal", "-shm"}) {
        std::error_code missing;
        fs::rename(from.string() + part, to.string() + part, missing);
    }
}

sqlite3* open(const fs::path& file) {
    sqlite3* handle = nullptr;
    bool isWhole = false;
    const auto note = [](void* isWhole, int, char** values, char**) {
        *static_cast<bool*>(isWhole) = std::string_view(values[0]) == "ok";
        return 0;
    };
    int code = sqlite3_open(file.c_str(), &handle);
    if (code == SQLITE_OK) code = sqlite3_exec(handle, "PRAGMA quick_check(1)", note, &isWhole, nullptr);
    if (isWhole) return handle;
    const std::string reason = sqlite3_errmsg(handle);
    sqlite3_close(handle);
    if (code == SQLITE_OK || code == SQLITE_NOTADB || code == SQLITE_CORRUPT)
        throw Database::Damaged(file.string() + " is damaged");
    throw std::runtime_error("cannot open " + file.string() + ": " + reason);
}

}  // namespace

Database::Database(const fs::path& file, Worth worth) {
    try {
        handle = open(file);
    } catch (const Damaged&) {
        if (worth == Worth::much) throw;
        moveAll(file, file.string() + ".damaged");
        handle = open(file);
    }
    sqlite3_busy_timeout(handle, 2000);
    run("PRAGMA journal_mode = WAL");
    run("PRAGMA synchronous = NORMAL");  // a killed process loses nothing; a power cut at most the last requests
}

Database::~Database() { sqlite3_close(handle); }

std::vector<Database::Row> Database::run(std::string_view text, const Row& parameters) {
    sqlite3_stmt* prepared = nullptr;
    const auto fail = [&] { throw std::runtime_error(std::string("database: ") + sqlite3_errmsg(handle)); };
    if (sqlite3_prepare_v2(handle, text.data(), int(text.size()), &prepared, nullptr) != SQLITE_OK) fail();
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);

    for (int index = 0; index < int(parameters.size()); ++index) {
        if (const auto* number = std::get_if<std::int64_t>(&parameters[index])) {
            sqlite3_bind_int64(prepared, index + 1, *number);
        } else if (const auto* text = std::get_if<std::string>(&parameters[index])) {
            sqlite3_bind_text64(prepared, index + 1, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
        } else {
            const auto& bytes = std::get<Blob>(parameters[index]).bytes;
            sqlite3_bind_blob64(prepared, index + 1, bytes.data(), bytes.size(), SQLITE_STATIC);
        }
    }

    std::vector<Row> rows;
    int step;
    while ((step = sqlite3_step(prepared)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(prepared); ++column) {
            const int type = sqlite3_column_type(prepared, column);
            if (type == SQLITE_INTEGER) {
                row.emplace_back(std::int64_t(sqlite3_column_int64(prepared, column)));
                continue;
            }
            const auto* start = static_cast<const char*>(sqlite3_column_blob(prepared, column));
            std::string bytes(start ? start : "", sqlite3_column_bytes(prepared, column));
            if (type == SQLITE_BLOB) {
                row.emplace_back(Blob{std::move(bytes)});
            } else {
                row.emplace_back(std::move(bytes));
            }
        }
    }
    if (step != SQLITE_DONE) fail();
    return rows;
}

std::int64_t Database::lastInsertedId() const { return sqlite3_last_insert_rowid(handle); }

void Database::transaction(const std::function<void()>& work) {
    run("BEGIN IMMEDIATE");
    try {
        work();
        run("COMMIT");
    } catch (...) {
        if (!sqlite3_get_autocommit(handle)) run("ROLLBACK");
        throw;
    }
}

void Database::copyTo(const fs::path& file) {
    const fs::path unfinished = file.string() + ".new";
    fs::remove(unfinished);
    run("VACUUM INTO ?", {unfinished.string()});
    fs::rename(unfinished, file);
}
