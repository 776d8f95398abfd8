#include "Classes/Data/OwnTable.h"

TableRegistry& ownTables() {
    static TableRegistry tables;
    return tables;
}
