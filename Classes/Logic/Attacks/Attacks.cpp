// Starts the player's attacks and visits, and chooses the army for an attack.
#include <algorithm>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/HeroOrder.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/LentHeroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/Town/UsedSpells.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"

namespace {
enum : uint32_t { TextIsRaided = 1510, TextIsProtected = 1511, TextNobodyFound = 1514 };
}  // namespace

void Player::AttackPlayer(int64_t user, int from, bool revives) {
    Battles::Departure departure{
        .type = BattlePlayer, .enemy = ChoosePlayer::Instance(), .backSeconds = {}, .entrance = from};
    if (user == Anybody) {
        departure.type = BattleSearch;
        departure.backSeconds = Battles::SearchSeconds;
    }
    if (user != GetUserId() && Battles::setOut(departure)) RequestBattlePlayer(user, revives);
}

void Player::VisitPlayer(int64_t user, int from) {
    const Battles::Departure departure{.type = PeacefulVisit,
                                       .enemy = ChoosePlayer::Instance(),
                                       .backSeconds = Battles::NoWayBack,
                                       .entrance = from};
    if (user == GetUserId() || !Battles::setOut(departure)) return;
    playerFriends->showGuildFlag(user);
    auto m = request<MSG_REQUEST_CHOOSEPLAYER>();
    m.user = user;
    send(m);
}

// If the attack is allowed, other messages with the town's data follow.
void Player::Server_RespBattlePlayer(const MSG_RESP_BATTLEPLAYER& m) {
    SetProtectEndTime(0);
    if (!Battles::answered(BattlePlayer) && !Battles::answered(BattleSearch)) return;
    using Answer = MSG_RESP_BATTLEPLAYER;
    switch (Answer::Result(m.result)) {
        case Answer::Found: break;
        case Answer::IsProtected: say(TextIsProtected); break;
        case Answer::IsRaided: say(TextIsRaided); break;
        case Answer::NobodyFound: say(TextNobodyFound); break;
    }
    if (m.result) return Battles::giveUp();
    Interlude::show();
    Interlude::whenCovered([] {
        Screens::close("RankFrame", false);
        Screens::close("EmailFrame", false);
    });
    ChoosePlayer::Instance()->forBattle = true;
    ChoosePlayer::Instance()->SetGuildFlag(text(m.guild), m.banner);
    BattleHub::get().reportId = m.reportId;
    ClearLostSoldier();
    UpdateBarrackSpace();
}

// --- The army for an attack

void Player::ClearBattleObj() { battleSet = {}; }
void Player::ClearLostSoldier() { lostSoldiers.clear(); }

// Returns the heroes who can fight: first those whom the player has put in order, then the others in their
// usual order.
static std::vector<const Hero*> readyHeroes(const Player& player) {
    // A hero who recovers in less than this many seconds can already fight.
    constexpr float almostReady = 0.5f;
    std::vector<const Hero*> ready;
    for (auto [id, hero] : player.GetHeroList())
        if (hero->site && hero->reviveTime < almostReady) ready.push_back(hero);
    std::sort(ready.begin(), ready.end(), SortHero);
    const auto& preferred = UserLocalData::Instance()->heroes(LocalHeroBinding);
    const auto place = [&](const Hero* hero) {
        return std::find(preferred.begin(), preferred.end(), hero->GetID()) - preferred.begin();
    };
    std::stable_sort(ready.begin(), ready.end(),
                     [&](const Hero* a, const Hero* b) { return place(a) < place(b); });
    return ready;
}

void Player::_initBattleSoldiers(bool heroesOnly) {
    ClearBattleObj();
    for (const Hero* helper : LentHeroes::all()) battleSet.heroes.push_back(uint32_t(helper->GetID()));
    if (!battleSet.heroes.empty()) return;
    if (!heroesOnly) {
        for (const auto& [barracks, kinds] : m_trained)
            for (auto [kind, count] : kinds)
                if (count > 0) {
                    BattleSet::Soldiers& soldiers = battleSet.soldiers[kind];
                    soldiers.count += count;
                    soldiers.level = GetSoldierLevel(kind);
                }
        for (int32_t spell : playerSpells->held())
            battleSet.spells[uint16_t(spell)] = playerSpells->GetMagicLevel(spell);
    }
    for (const Hero* hero : readyHeroes(*this)) battleSet.heroes.push_back(uint32_t(hero->GetID()));
}

bool Player::CheckBattle() {
    _initBattleSoldiers();
    return !battleSet.soldiers.empty() || !battleSet.heroes.empty();
}

std::vector<Hero*> Player::GetBattleHeroes() const {
    std::vector<Hero*> heroes;
    for (uint32_t id : battleSet.heroes)
        if (Hero* hero = LentHeroes::findFighter(id)) heroes.push_back(hero);
    return heroes;
}

uint8_t Player::GetBattleSoldierLevel(uint16_t soldier) const {
    auto found = battleSet.soldiers.find(soldier);
    return found == battleSet.soldiers.end() ? uint8_t(1) : found->second.level;
}

// --- During a battle

void Player::Beginbattle() const { RequesBeginbattle(); }

void Player::BattleLayHero(uint32_t hero) {
    if (StepManager::Instance()->IsRunning()) return;
    RequesBattleLayHero(hero);
    battleSet.placed.push_back(hero);
}

void Player::UsingMagic(uint16_t spell) {
    constexpr int nowhere = -1, unusedPercent = 0;
    const std::vector<int32_t>& held = playerSpells->held();
    // Asked first, since `use` may remove the spell.
    const bool isOwn = std::find(held.begin(), held.end(), spell) != held.end();
    if (Battles::lossIn(GameLogic::Instance()->GetState()) != Battles::Loss::Returned)
        playerSpells->use(spell);
    usedSpells->record(spell);
    if (isOwn) PlayerBase::BattleLosing(UsedSpell, spell, nowhere, unusedPercent);
    battleSet.spells.erase(spell);
}

void Player::BattleByFPS(int frame) {
    for (const ClientOperation& done : SceneBattleInterface::Instance()->recorded.before(frame))
        for (BattleScreen* screen : BattleHub::get().screens)
            screen->SendSoldierByFps(done.kind & ClientOperation::KindBits, done.value,
                                     {float(done.x), float(done.y)});
}

// Leaves a battle whose result the server has refused: there is no report.
static void leaveRefusedBattle() {
    ChoosePlayer::Instance()->ResetAll();
    GameBattlePlayer::Instance()->Reset();
    Battles::home();
}

void InstallAttacks() {
    Player* player = GetMainPlayer();
    // When the game's state changes, the player no longer waits for a battle or its result.
    GameLogic::onSwitch([=](const GameStateInfo&, const GameStateInfo&) {
        player->battleRequest.end();
        Battles::leaveResults();
    });
    PlayerHub::onTick(Battles::updateResults);
    Messages::on(*player, &Player::Server_RespBattlePlayer);
    Messages::on(*player, &Player::Server_RespFinishBattle);
    Alerts::closed(AlertBattleRefused, [](const AlertArgs&) { leaveRefusedBattle(); });
    PaidActions::on(PayAttack, [=](const PaidArgs& a) {  // missing values are 0
        const int64_t user = a.size() ? a[0] : Player::Anybody, from = a[1], revives = a[2];
        player->AttackPlayer(user, int(from), revives == 1);
    });
    // The player attacks, although this ends the protection of his own town.
    Alerts::ok(AlertEndsProtection,
               [=](int64_t user, int from, bool revives) { player->AttackPlayer(user, from, revives); });
}
