#include "Classes/Logic/Championship/Player_HeroChampionship.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"

PerAccount<Player_HeroChampionship> playerChampionship{PlayerHub::Clear::Championship};

namespace {

enum : uint32_t { TextNoMoreTries = 117046, TextLineupsFixed = 117053 };

ChampionshipRules::Choices rulesOf(Player_HeroChampionship::Pool pool) {
    const ChampionshipRules& rules = arenaTables().championshipRules();
    switch (pool) {
        case Player_HeroChampionship::Heroes: return rules.HeroNum;
        case Player_HeroChampionship::Talents: return rules.TalentNum;
        case Player_HeroChampionship::Inscriptions: return rules.EquipmentNum;
    }
    return {};
}

}  // namespace

// --- The season

const ChampionshipMap* Player_HeroChampionship::ground() const {
    return arenaTables().GetChampionshipMapItem(m_info.map);
}

std::vector<uint16_t> Player_HeroChampionship::pool(Pool pool) const {
    const auto listed = [](const auto& ids, uint8_t count) {
        const auto entries = Message::entries(ids, count);
        return std::vector<uint16_t>(entries.begin(), entries.end());
    };
    switch (pool) {
        case Heroes: return listed(m_info.heroes, m_info.heroCount);
        case Talents: return listed(m_info.talents, m_info.talentCount);
        case Inscriptions: return listed(m_info.posys, m_info.posyCount);
    }
    return {};
}

int Player_HeroChampionship::unlocked(Pool pool) const {
    switch (pool) {
        case Heroes: return m_info.boughtHeroes;
        case Talents: return m_info.boughtTalents;
        case Inscriptions: return m_info.boughtPosys;
    }
    return 0;
}

bool Player_HeroChampionship::isLocked(Pool of, int entry) const {
    return entry >= rulesOf(of).usable(int(pool(of).size()), unlocked(of));
}

int Player_HeroChampionship::unlockPrice(Pool pool) { return rulesOf(pool).price; }

void Player_HeroChampionship::Server_RespHeroChampionshipInfo(
    const MSG_RESP_HERO_CHAMPIONSHIP_INFO& message) {
    m_info = message;
    constexpr Status byPhase[] = {Fights, Fixed, Over, Off};
    static_assert(std::size(byPhase) == MSG_RESP_HERO_CHAMPIONSHIP_INFO::Off + 1);
    if (m_info.phase < std::size(byPhase)) {
        m_status = byPhase[m_info.phase];
        m_phaseLeft = IsHeroChampionshipOpen() ? float(m_info.phaseSeconds) : 0;
        m_seasonLeft = m_status == Off ? 0 : float(m_info.seasonSeconds);
    }
    news(ChampionshipNews::Season);
    if (m_status == Fixed && isEditing()) {
        ReturnHome();
        say(TextLineupsFixed);
    }
    if (m_status == Fights && awaitsGuide())
        StepManager::Instance()->PushGuideDelayCheck(Guide::HeroChampionship);
}

bool Player_HeroChampionship::isEditing() { return Screens::isShown("HeroChampionshipEditFrame"); }

bool Player_HeroChampionship::awaitsGuide() {
    return Player_Power::Instance()->IsFeatureOpen(FeatureChampionship) &&
           !StepManager::Instance()->IsGuideFinish(Guide::HeroChampionship);
}

void Player_HeroChampionship::Update(float seconds) {
    if (!IsHeroChampionshipInit()) return;
    countDown(m_phaseLeft, seconds);
    countDown(m_seasonLeft, seconds);
    news(ChampionshipNews::Time);
}

void Player_HeroChampionship::countDown(float& left, float seconds) {
    const bool runs = left > 0;
    left = std::max(left - seconds, 0.f);
    if (!runs || left > 0) return;
    if (Screens::isShown("HeroChampionshipFrame") || isEditing() || awaitsGuide())
        RequestHeroChampionshipInfo();
}

void Player_HeroChampionship::RefreshDailyData() {
    m_info.attempts = arenaTables().championshipRules().FreeNum;
    m_info.purchases = arenaTables().championshipRules().PayNum;
}

// --- A match

void Player_HeroChampionship::AttackChampionshipBattle() {
    const T_ChampionshipTeamInfo& team = CHeroTeamMgr::Instance()->GetHeroChampionshipEdit();
    if (team.count <= 0) return say(Texts::NoLineup);
    HeroChampionshipUserInfo user{};
    user.userId = ownId();
    user.count = uint8_t(std::min<size_t>(size_t(team.count), team.entries.size()));
    for (size_t i = 0; i < user.count; ++i) {
        const ChampionshipFighter& fighter = team.entries[i];
        user.heroes[i].cell = uint8_t(fighter.cell);
        user.heroes[i].kind = uint16_t(fighter.kind);
        user.heroes[i].talent = uint16_t(fighter.talent);
        if (const T_ChampionshipPosy* row = arenaTables().GetChampionshipPosy(uint16_t(fighter.inscription)))
            std::copy_n(row->Equipment, user.heroes[i].posys.size(), user.heroes[i].posys.begin());
    }
    news(ChampionshipNews::Searches);
    RequestHeroChampionshipBattle(user);
}

void Player_HeroChampionship::Server_RespHeroChampionshipBattle(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE& m) {
    if (m.result == m.Searches || m.ignored) return;
    news(ChampionshipNews::NobodyFound);
    if (m.result != m.LineupIsWrong) return;
    CHeroTeamMgr::Instance()->EmptyHeroChampionshipEdit();
    say(Texts::NoLineup);
}

void Player_HeroChampionship::Server_RespHeroChampionshipBuyNum(const MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM& m) {
    using Answer = MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM;
    switch (Answer::Result(m.result)) {
        case Answer::Bought: return bought(m);
        case Answer::TooPoor: return say(Texts::NeedSparks);
        case Answer::NoMore: return say(TextNoMoreTries);
        case Answer::Unknown: return;
    }
}

void Player_HeroChampionship::bought(const MSG_RESP_HERO_CHAMPIONSHIP_BUY_NUM& m) {
    switch (ChampionshipPurchase(m.kind)) {
        case BuyAttempt:
            m_info.attempts = m.attempts;
            m_info.purchases = m.purchases;
            break;
        case BuyHero: m_info.boughtHeroes = m.boughtHeroes; break;
        case BuyTalent: m_info.boughtTalents = m.boughtTalents; break;
        case BuyInscription: m_info.boughtPosys = m.boughtPosys; break;
    }
    news(ChampionshipNews::Bought);
}

// --- The line-up's screen

void Player_HeroChampionship::GotoEdit() {
    if (!IsHeroChampionshipOpen()) return;
    // Deletes the last map: it can be from another season.
    SceneManager::GetInstance()->DeleteScene(SceneKind::Territory);
    GameLogic::Instance()->SetGameState(StateChampionshipLineup);
}

void Player_HeroChampionship::ReturnHome() {
    if (!isEditing()) return;
    Screens::close("HeroChampionshipEditFrame", false);
    GameLogic::Instance()->SetGameState(StateMainCity);
    Screens::show("HeroChampionshipFrame");
}

void InstallChampionship() {
    PlayerHub::on(PlayerHub::Tick::Championship, [](float seconds) { playerChampionship->Update(seconds); });
    PlayerHub::on(PlayerHub::Daily::Championship, [] { playerChampionship->RefreshDailyData(); });
    Messages::on(*playerChampionship, &Player_HeroChampionship::Server_RespHeroChampionshipInfo);
    Messages::on(*playerChampionship, &Player_HeroChampionship::Server_RespHeroChampionshipBattle);
    Messages::on(*playerChampionship, &Player_HeroChampionship::Server_RespHeroChampionshipBuyNum);

    // The guide depends on the season's phase: the answer to this request queues it.
    StepManager::due.listen([](Guide guide) {
        if (guide == Guide::HeroChampionship && !playerChampionship->IsHeroChampionshipInit())
            RequestHeroChampionshipInfo();
    });
    GameLogic::setMap(StateChampionshipLineup, [] { return int(playerChampionship->info().map); });
    auto& modes = CHeroTeamMgr::Instance()->modes;
    modes.championshipVersion = [] {
        const MSG_RESP_HERO_CHAMPIONSHIP_INFO& info = playerChampionship->info();
        return int32_t(uint32_t(info.season) * 1000 + uint32_t(info.map));
    };
    modes.editChampionship = [] { playerChampionship->GotoEdit(); };

    PaidActions::on(PayChampionshipAttempts,
                    [](const PaidArgs&) { RequestHeroChampionshipBuyNum(BuyAttempt); });
    PaidActions::on(PayChampionshipEdits, [](uint8_t purchase) { RequestHeroChampionshipBuyNum(purchase); });
}
