#include "Classes/UI/Common/PlayerResInfoPopFrame.h"

#include "Classes/Data/RewardKinds.h"

PlayerResInfoPopFrame* PlayerResInfoPopFrame::Instance() {
    static PlayerResInfoPopFrame record;
    return &record;
}

void PlayerResInfoPopFrame::initResTemp() {
    using namespace Resource;
    for (int kind : {Coins, Dew, Ribbons, Keepsakes, Thanks, BlueInk, RedInk, Receipts})
        m_mapResTemp[kind] = 0;
}
