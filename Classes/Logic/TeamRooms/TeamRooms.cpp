#include "Classes/Logic/TeamRooms/TeamRooms.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "engine/base/FormatText.h"

PerAccount<TeamRooms> playerTeamRooms{PlayerHub::Clear::TeamRooms};

bool isWhereRoomsOpen() {
    switch (GameLogic::Instance()->GetState()) {
        case StateMainCity:
        case StateTeamDefend:
        case StateTeamDefendGuard:
        case StateTeamDefendTabs: return !GetMainPlayer()->GetBattleRequest();
        default: return false;
    }
}

void sayHasLeft(const std::string& teammate) {
    constexpr uint32_t TextHasLeft = 992912;
    say(engine::formatText(GetTextInfo(TextHasLeft), teammate));
}

Goods firstRewardOf(const TeamStage& stage) {
    constexpr int piecesOfAKeepsake = 1;  // the table's number for this type of reward; 0: an item
    return {.type = stage.firstReward.type == piecesOfAKeepsake ? RewardHeroSoul : RewardItem,
            .id = stage.firstReward.id,
            .amount = stage.firstReward.amount};
}

void RequestRoomBattleAuto(bool on, TeamMode mode) {
    auto m = request<MSG_REQUEST_ROOM_BATTLE_AUTO>();
    m.on = on;
    m.mode = uint8_t(mode);
    send(m);
}
