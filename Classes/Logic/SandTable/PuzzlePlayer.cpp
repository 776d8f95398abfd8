#include "Classes/Logic/SandTable/PuzzlePlayer.h"

#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/UI/Base/Ways.h"

PuzzlePlayer* GetPuzzlePlayer() {
    static PuzzlePlayer player;
    return &player;
}

void InstallSandTable() {
    Ways::on("Player::GoToPuzzle", [](const ScreenTarget&) { return GetMainPlayer()->GoToPuzzle(); });
    PlayerHub::on(PlayerHub::Clear::SandTable, [] { *GetPuzzlePlayer() = {}; });
    PlayerHub::on(PlayerHub::Daily::SandTable, [] { GetPuzzlePlayer()->staminaPurchases = 0; });
    Messages::on(2113, [](const Message& message) {
        struct MSG_RESP_SP_INFO {
            MsgHead head;
            uint32_t recovery;
            int32_t purchases;
            uint16_t stamina, spare14;
            int32_t exp;
            uint16_t cell, spare22;
            uint32_t blueEssence, redEssence;
        };
        static_assert(sizeof(MSG_RESP_SP_INFO) == 32);
        auto m = message.as<MSG_RESP_SP_INFO>();
        *GetPuzzlePlayer() = {m.stamina, m.exp, uint8_t(StaticDB_ST::Instance()->GetSandTableLvl(m.exp)),
                              m.purchases};
    });
}
