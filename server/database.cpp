#include "server/database.h"

#include <sqlite3.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <utility>

#include "server/files.h"

namespace fs = std::filesystem;

namespace {

using Handle = std::unique_ptr<sqlite3, int (*)(sqlite3*)>;

// What SQLite keeps of a database beside its file belongs to it.
constexpr const char* parts[] = {"", "-wal", "-shm"};

bool isThere(const fs::path& file) {
    return std::ranges::any_of(parts, [&](const char* part) { return fs::exists(file.string() + part); });
}

std::string fileOf(sqlite3* handle) { return sqlite3_db_filename(handle, "main"); }

bool isDamage(int code) { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }

// Not the file's fault.
bool isHindrance(int code) {
    return code == SQLITE_IOERR || code == SQLITE_CANTOPEN || code == SQLITE_FULL || code == SQLITE_READONLY ||
           code == SQLITE_BUSY;
}

[[noreturn]] void fail(sqlite3* handle, const fs::path& file) {
    const int code = sqlite3_errcode(handle);
    const bool isSystemError = code == SQLITE_IOERR || code == SQLITE_CANTOPEN;
    const int reason = isSystemError ? sqlite3_system_errno(handle) : 0;  // or it is that of an earlier fault
    const std::string what =
        file.string() + ": " + sqlite3_errmsg(handle) + (reason ? std::string(", ") + std::strerror(reason) : "");
    if (isDamage(code)) throw Database::Damaged(what);
    if (isHindrance(code)) throw Database::Unavailable(what);
    throw std::runtime_error(what);
}

[[noreturn]] void fail(sqlite3* handle) { fail(handle, fileOf(handle)); }

// Whether one of SQLite's own checks finds nothing wrong.
bool passes(const char* check, sqlite3* handle) {
    bool isWhole = false;
    const auto note = [](void* isWhole, int, char** values, char**) {
        *static_cast<bool*>(isWhole) = std::string_view(values[0]) == "ok";
        return 0;
    };
    const int code = sqlite3_exec(handle, check, note, &isWhole, nullptr);
    if (code != SQLITE_OK && !isDamage(code)) fail(handle);
    return code == SQLITE_OK && isWhole;
}

bool isWhole(sqlite3* handle) { return passes("PRAGMA integrity_check(1)", handle); }

// An index follows from its table: where nothing else is damaged, it is made anew.
bool isWholeWithNewIndexes(sqlite3* handle) {
    if (!passes("PRAGMA quick_check(1)", handle)) return false;
    if (isHindrance(sqlite3_exec(handle, "REINDEX", nullptr, nullptr, nullptr))) fail(handle);
    return isWhole(handle);
}

// A killed process loses nothing; a power cut at most the last requests.
void setUp(sqlite3* handle) {
    sqlite3_busy_timeout(handle, 2000);
    constexpr const char* settings = "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL";
    if (sqlite3_exec(handle, settings, nullptr, nullptr, nullptr) != SQLITE_OK) fail(handle);
}

Handle open(const fs::path& file) {
    sqlite3* opened = nullptr;
    const int code = sqlite3_open(file.c_str(), &opened);
    Handle handle(opened, sqlite3_close);
    if (code != SQLITE_OK) fail(opened, file);
    if (!isWhole(opened) && !isWholeWithNewIndexes(opened)) throw Database::Damaged(file.string() + " is damaged");
    if (sqlite3_db_readonly(opened, "main"))
        throw Database::Unavailable(file.string() + " cannot be written: it has to belong to whom the server runs as");
    setUp(opened);
    return handle;
}

Handle openOrReplace(const fs::path& file) {
    try {
        return open(file);
    } catch (const Database::Damaged&) {
        Database::moveAside(file);
    }
    return open(file);
}

}  // namespace

Database::Database(const fs::path& file, Worth worth)
    : handle(worth == Worth::much ? open(file) : openOrReplace(file)) {}

std::vector<Database::Row> Database::run(std::string_view text, const Row& parameters) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(handle.get(), text.data(), int(text.size()), &prepared, nullptr) != SQLITE_OK)
        fail(handle.get());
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
    if (step != SQLITE_DONE) fail(handle.get());
    return rows;
}

std::int64_t Database::lastInsertedId() const { return sqlite3_last_insert_rowid(handle.get()); }

void Database::transaction(const std::function<void()>& work) {
    run("BEGIN IMMEDIATE");
    try {
        work();
        run("COMMIT");
    } catch (...) {
        if (!sqlite3_get_autocommit(handle.get())) run("ROLLBACK");
        throw;
    }
}

void Database::copyTo(const fs::path& file) {
    const fs::path unfinished = file.string() + ".new";
    fs::remove(unfinished);
    try {
        run("VACUUM INTO ?", {unfinished.string()});
        if (!settleOnDisk(unfinished)) throw Unavailable(unfinished.string() + ": the disk does not take it");
        fs::rename(unfinished, file);
    } catch (...) {
        std::error_code stays;
        fs::remove(unfinished, stays);
        throw;
    }
}

void Database::gather() {
    const bool isHeld = std::get<std::int64_t>(run("PRAGMA wal_checkpoint(TRUNCATE)")[0][0]) != 0;
    if (isHeld) throw Unavailable(fileOf(handle.get()) + ": another program reads it");
}

bool Database::isComplete() {
    const auto isInPlace = [file = fileOf(handle.get())](const char* part) { return fs::exists(file + part); };
    // Some file systems let it have no part but the file itself.
    const bool hasParts = std::get<std::string>(run("PRAGMA journal_mode")[0][0]) == "wal";
    return hasParts ? std::ranges::all_of(parts, isInPlace) : isInPlace("");
}

void Database::writeAnew() {
    const std::string file = fileOf(handle.get()), next = file + ".next";
    copyTo(next);
    for (const char* part : {"-wal", "-shm"}) fs::remove(file + part);  // or they would be taken for its own
    fs::rename(next, file);
    handle = open(file);
}

void Database::moveAside(const fs::path& file) {
    if (!isThere(file)) return;
    fs::path aside = file.string() + ".damaged";
    for (int next = 2; next <= mostAside && isThere(aside); ++next)
        aside = file.string() + ".damaged-" + std::to_string(next);
    for (const char* part : parts) {
        std::error_code missing;
        fs::remove(aside.string() + part, missing);
        fs::rename(file.string() + part, aside.string() + part, missing);
    }
}
