#include "Classes/Logic/Racing/Racing.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/HomeNews.h"
#include "Classes/UI/Common/MsgInfoFrame.h"

// The green rests for a part of each day, which may go over midnight.
bool Player::CheckRacingTime(bool show) const {
    constexpr uint32_t day = 86'400, closed = 110073;
    const RacingConfig& config = StaticDB::Instance()->GetRacingConfig();
    const int now = int(GetServerTime() % day), from = config.StartingTime * 60, to = config.EndTime * 60;
    const bool rests = to >= from ? now >= from && now <= to : now >= from || now <= to;
    if (rests && show) MsgInfoFrame::Instance()->ShowMsgWithTextID(closed);
    return !rests;
}

void InstallRacing() {
    HomeNews::on(News::Race, {.waits = [] {
                     const Player* player = GetMainPlayer();
                     return player->racingNum > 0 && player->CheckRacingTime(false);
                 }});
}
