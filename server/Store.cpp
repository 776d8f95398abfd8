// A SQLite table with a row for each struct of each account. `save` only writes those that have changed.
#include "server/Store.h"

#include <filesystem>
#include <stdexcept>

#include "engine/base/Log.h"
#include "server/Account.h"

namespace sample {

namespace {
enum Column { User, Name, Bytes };  // columns of the table
// Returns the number of a column's value in an `INSERT`, where values count from 1.
constexpr int valueOf(Column column) { return column + 1; }
}  // namespace

Store::Statement Store::prepare(const char* sql) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(m_database.get(), sql, -1, &statement, nullptr);
    return Statement(statement);
}

bool Store::run(const char* sql) {
    return sqlite3_exec(m_database.get(), sql, nullptr, nullptr, nullptr) == SQLITE_OK;
}

bool Store::open(const std::string& file) {
    sqlite3* database = nullptr;
    const bool opened = sqlite3_open(file.c_str(), &database) == SQLITE_OK;
    m_database.reset(database);
    return opened && isWhole() && run("PRAGMA journal_mode=WAL") && run("PRAGMA synchronous=NORMAL") &&
           run("CREATE TABLE IF NOT EXISTS kept (user INTEGER, name TEXT, bytes BLOB, "
               "PRIMARY KEY (user, name)) WITHOUT ROWID");
}

// Checks the whole file at once: else a damaged page may be found only during a game.
bool Store::isWhole() {
    const Statement check = prepare("PRAGMA quick_check(1)");
    return check && sqlite3_step(check.get()) == SQLITE_ROW &&
           std::string_view(reinterpret_cast<const char*>(sqlite3_column_text(check.get(), 0))) == "ok";
}

// Whether the last error means damaged data, and not a full disk or another server that has the file open.
bool Store::isDamaged() const {
    switch (sqlite3_errcode(m_database.get())) {
        case SQLITE_CORRUPT:
        case SQLITE_NOTADB:
        case SQLITE_ERROR:  // its content makes no sense
        case SQLITE_OK:     // it could be read, and the check has found something
        case SQLITE_ROW:
        case SQLITE_DONE: return true;
        default: return false;
    }
}

void Store::moveDamagedFile(const std::string& file) {
    std::string aside = file + ".damaged";
    for (int i = 2; std::filesystem::exists(aside); ++i) aside = file + ".damaged-" + std::to_string(i);
    engine::log("the valley's memory is damaged and lies beside a new one: %s", aside.c_str());
    m_database.reset();
    std::filesystem::rename(file, aside);
    forget(file);
    m_saved.clear();
}

Store::Store(const std::string& file, World& world) {
    // Returns false if the file is damaged.
    const auto load = [&] {
        if (open(file) && read()) return true;
        if (isDamaged()) return false;
        throw std::runtime_error("can't open " + file + ": " + sqlite3_errmsg(m_database.get()));
    };
    if (!load()) {
        moveDamagedFile(file);
        if (!load()) throw std::runtime_error("can't write " + file);
    }
    for (const auto& [user, memory] : m_saved) {
        const bool isShared = user <= 0;  // the data that all accounts share
        if (Account* account = isShared ? &world.sharedData() : world.find(user)) account->remember(memory);
    }
}

Store::~Store() = default;

bool Store::read() {
    const Statement rows = prepare("SELECT user, name, bytes FROM kept");
    int found = SQLITE_ERROR;
    while (rows && (found = sqlite3_step(rows.get())) == SQLITE_ROW) {
        const auto* name = reinterpret_cast<const char*>(sqlite3_column_text(rows.get(), Name));
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(rows.get(), Bytes));
        if (!name) return false;
        m_saved[sqlite3_column_int64(rows.get(), User)][name] =
            std::string(bytes ? bytes : "", size_t(sqlite3_column_bytes(rows.get(), Bytes)));
    }
    return found == SQLITE_DONE;
}

void Store::forget(const std::string& file) {
    std::error_code error;
    for (const char* part : {"", "-wal", "-shm"}) std::filesystem::remove(file + part, error);
}

static void expectWritten(bool written) {
    if (!written) throw std::runtime_error("the valley's memory can't be written");
}

void Store::save(World& world) {
    Statement row;  // null until something has changed
    for (const auto& [user, account] : world.accounts()) {
        for (auto& [name, bytes] : account->memory()) {
            std::string& saved = m_saved[user][name];
            if (saved == bytes) continue;
            if (!row) {
                expectWritten(run("BEGIN"));
                row = prepare("INSERT OR REPLACE INTO kept VALUES (?, ?, ?)");
            }
            sqlite3_bind_int64(row.get(), valueOf(User), user);
            sqlite3_bind_text(row.get(), valueOf(Name), name.c_str(), -1, SQLITE_TRANSIENT);
            sqlite3_bind_blob(row.get(), valueOf(Bytes), bytes.data(), int(bytes.size()), SQLITE_TRANSIENT);
            expectWritten(sqlite3_step(row.get()) == SQLITE_DONE);
            sqlite3_reset(row.get());
            saved = std::move(bytes);
        }
    }
    if (!row) return;
    row.reset();
    expectWritten(run("COMMIT"));
}

}  // namespace sample
