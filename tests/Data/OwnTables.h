// Tables that have read nothing yet, for tests that write their own files. They are emptied again for the
// next test.
#pragma once

#include <memory>

#include "Classes/Data/OwnTable.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "tests/support/DataTest.h"

struct OwnTables : DataTest {
    OwnTables() { renewAll(); }
    ~OwnTables() override { renewAll(); }

    // Reads the tables that the game reads while it loads.
    void loadAll() {
        for (int32_t step = 0; !db->InitData(step);) {
        }
    }

    StaticDB* db = StaticDB::Instance();

private:
    static void renewAll() {
        renew(StaticDB::Instance());
        renew(StaticDB_Consortia::Instance());
        renew(StaticDB_ST::Instance());
        renew(StaticDB_Uncharted::Instance());
        ownTables().forget();
    }
    template <class T>
    static void renew(T* tables) {
        std::destroy_at(tables);
        new (tables) T;
    }
};
