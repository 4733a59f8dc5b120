#include "server/database.h"

#define SQLITE_ENABLE_SESSION
#define SQLITE_ENABLE_PREUPDATE_HOOK
#include <sqlite3.h>

#include <utility>

namespace {

template <class Memory>
using Allocated = std::unique_ptr<Memory, void (*)(void*)>;

[[noreturn]] void fail(sqlite3* handle) {
    const char* file = sqlite3_db_filename(handle, "main");
    const std::string what = (file && *file ? file + std::string(": ") : "") + sqlite3_errmsg(handle);
    switch (sqlite3_errcode(handle)) {
        case SQLITE_IOERR:
        case SQLITE_CANTOPEN:
        case SQLITE_FULL:
        case SQLITE_READONLY:
        case SQLITE_BUSY:
            throw Database::Unavailable(what);
        default:
            throw std::runtime_error(what);
    }
}

}  // namespace

Database::Database(const std::filesystem::path& file) : handle(nullptr, sqlite3_close) {
    sqlite3* opened = nullptr;
    const int code = sqlite3_open(file.c_str(), &opened);
    handle.reset(opened);
    if (code != SQLITE_OK ||
        sqlite3_exec(opened, "PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr) != SQLITE_OK)
        fail(opened);
}

std::vector<Database::Row> Database::run(std::string_view text, const Row& parameters) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(handle.get(), text.data(), int(text.size()), &prepared, nullptr) != SQLITE_OK)
        fail(handle.get());
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);
    if (!sqlite3_stmt_readonly(prepared) && sqlite3_get_autocommit(handle.get()))
        throw std::logic_error("outside of a transaction: " + std::string(text));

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

void Database::atomically(const std::function<void()>& work) {
    run("BEGIN");
    try {
        work();
        run("COMMIT");
    } catch (...) {
        if (!sqlite3_get_autocommit(handle.get())) run("ROLLBACK");
        throw;
    }
}

std::string Database::copy() {
    sqlite3_int64 size = 0;
    const Allocated<unsigned char> bytes(sqlite3_serialize(handle.get(), "main", &size, 0), sqlite3_free);
    if (!bytes) fail(handle.get());
    return {reinterpret_cast<const char*>(bytes.get()), std::size_t(size)};
}

void Database::load(std::string copy) {
    Database source;
    const auto size = std::ssize(copy);
    sqlite3_deserialize(source.handle.get(), "main", reinterpret_cast<unsigned char*>(copy.data()), size, size,
                        SQLITE_DESERIALIZE_READONLY);
    sqlite3_backup* backup = sqlite3_backup_init(handle.get(), "main", source.handle.get(), "main");
    sqlite3_backup_step(backup, -1);
    if (sqlite3_backup_finish(backup) != SQLITE_OK) fail(handle.get());
}

std::string Database::changesOf(const std::function<void()>& work) {
    sqlite3_session* opened = nullptr;
    if (sqlite3session_create(handle.get(), "main", &opened) != SQLITE_OK) fail(handle.get());
    const std::unique_ptr<sqlite3_session, void (*)(sqlite3_session*)> session(opened, sqlite3session_delete);
    sqlite3session_attach(opened, nullptr);
    work();
    int size = 0;
    void* changes = nullptr;
    if (sqlite3session_patchset(opened, &size, &changes) != SQLITE_OK) fail(handle.get());
    const Allocated<void> owned(changes, sqlite3_free);
    return {static_cast<const char*>(changes), std::size_t(size)};
}

void Database::apply(const std::string& changes) {
    const auto refuse = [](void*, int, sqlite3_changeset_iter*) { return SQLITE_CHANGESET_ABORT; };
    const int code = sqlite3changeset_apply(handle.get(), int(changes.size()), const_cast<char*>(changes.data()),
                                            nullptr, refuse, nullptr);
    if (code != SQLITE_OK) throw std::runtime_error("changes of something else");
}
