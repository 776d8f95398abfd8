#include "Classes/Logic/SandTable/SandTableBattles.h"

#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

namespace {

enum : uint32_t { TextNotYours = 34315, TextProtected = 34316 };

bool setOut(uint8_t type) {
    return Battles::setOut({.type = type, .enemy = ChoosePlayer::Instance(), .backSeconds = {}});
}

// The answer to an attack on another player. If he can be attacked, the message with the fighters follows.
void Server_RespSandTablePlayer(const MSG_RESP_SANDTABLEPLAYER& m) {
    if (!Battles::answered(BattleSandTablePlayer)) return;
    if (m.result != m.May) {
        Battles::giveUp();
        if (m.result == m.NotTheirs) say(TextNotYours);
        if (m.result == m.IsProtected) say(TextProtected);
        return;
    }
    Screens::close("STL_SrResBuildFrame", false);
    ChoosePlayer* enemy = ChoosePlayer::Instance();
    enemy->forBattle = true;
    if (const auto* owner = GetPuzzlePlayer()->GetSandTableOwnerInfo(m.user)) {
        constexpr uint8_t plain = 0;  // the server doesn't send the guild's flag
        enemy->SetName(text(owner->name));
        enemy->SetGuildFlag(text(owner->guild), plain);
    }
    enemy->SetUserId(m.user);
}

// The answer when the player has paid for a victory over guards.
void Server_RespSandTableBattleSnatch(const MSG_RESP_SAND_TABLE_BATTLE_SNATCH& m) {
    if (m.result) return;
    MSG_RESP_SAND_TABLE_BATTLE_RESULT result{
        .won = true, .item = m.item, .count = m.count, .resourceCount = m.resourceCount};
    std::copy(std::begin(m.resources), std::end(m.resources), result.resources);
    SandTableBattles::bought(result);
}

}  // namespace

void SandTableBattles::Server_RespSandTableBattleResult(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& m) {
    // All battles at the sand table have results of this type.
    Battles::matchResult(BattleSandTableMonster, [=](const Battles::Fought& battle) {
        if (!battle.isLeft) ended(m);
    });
}

bool SandTableBattles::hasLineup() {
    if (CHeroTeamMgr::Instance()->GetEnableHeroTeamId()) return true;
    say(Texts::NoLineup);
    return false;
}

void SandTableBattles::AttackSandTableMonster(int lineup) {
    if (setOut(BattleSandTableMonster)) RequestSandTableBattle(uint8_t(lineup));
}

void SandTableBattles::AttackSandTablePlayer(int64_t field) {
    if (setOut(BattleSandTablePlayer)) RequestSandTablePlayer(field);
}

void SandTableBattles::AttackSandTableBoss(BossAttack attack, int64_t helper) {
    if (GameLogic::Instance()->GetState() != StateSandTable || !setOut(BattleSandTableBoss)) return;
    GetPuzzlePlayer()->events().ConfirmAttackBoss(helper);
    RequestSTBossAttack(attack, helper);
}

void InstallSandTableBattles() {
    Messages::on<MSG_RESP_SAND_TABLE_BATTLE>([](auto& fighters) {
        if (Battles::answered(BattleSandTableMonster))
            DungePlayer::Instance()->Server_RespSandTableBattle(fighters);
    });
    Messages::on<MSG_RESP_SAND_TABLE_BOSS>([](auto& fighters) {
        if (Battles::answered(BattleSandTableBoss))
            DungePlayer::Instance()->Server_RespSandTableBoss(fighters);
    });
    Messages::on<MSG_RESP_SANDTABLEPLAYER>(Server_RespSandTablePlayer);
    Messages::on<MSG_RESP_SAND_TABLE_BATTLE_SNATCH>(Server_RespSandTableBattleSnatch);
    PaidActions::on(PaySandTableStamina, [](const PaidArgs&) { RequestAddSpNum(); });
}
