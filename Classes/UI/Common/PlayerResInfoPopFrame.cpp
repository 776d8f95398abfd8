#include "Classes/UI/Common/PlayerResInfoPopFrame.h"

PlayerResInfoPopFrame* PlayerResInfoPopFrame::Instance() {
    static PlayerResInfoPopFrame record;
    return &record;
}

void PlayerResInfoPopFrame::initResTemp() {
    for (int resource : {1, 2, 4, 5, 6, 9, 7, 8}) m_mapResTemp[resource] = 0;
}
