// Applies the server's messages about heroes' experience, stars and talents.
#include <algorithm>
#include <ctime>
#include <utility>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/FBHeroLvlStatistics.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/HeroGrowthRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

PerAccount<FBHeroLvlStatistics> heroLevelStatistics{PlayerHub::Clear::HeroLevelStatistics};

namespace {

enum : uint32_t {
    TextNotStrongEnough = 2029,
    TextReadMore = 2030,
    TextCantPay = 2031,
    TextNearerToPeak = 2037,
    TextAwakened = 34554
};

// Updates the bonus of the tower that a hero is in. It grows with his level and his skill.
void refreshTower(const Hero& hero) {
    if (Building* tower = hero.tower ? player().GetBuilding(hero.tower) : nullptr)
        player()._reFlashBuildingBindHeros(tower);
}

// Removes the heroes who were used up for another one.
template <class Ids>
void useUp(const Ids& materials) {
    for (auto id : materials) player().RemoveHeroByID(int64_t(id));
}

// --- Experience

// Experience from other heroes, who are used up.
void RespUpgradeHero(const MSG_RESP_UPGRADEHERO& m) {
    useUp(Message::entries(m.materials, m.count));
    if (Hero* hero = player().GetHeroById(m.hero)) {
        const int skillBefore = hero->GetSkillLvl();
        hero->SetBaseID(m.kind);
        hero->SetExp(int32_t(m.exp));
        hero->SetSkillExp(m.skillExp);
        hero->peakExp = m.peakExp;
        hero->SetTopLevel(m.peakLevel);
        // A new level alone doesn't update the tower here. It has to stay so, as all devices do the same.
        if (skillBefore != hero->GetSkillLvl()) refreshTower(*hero);
    }
    HeroNews::grown();
    player()._reFlashCanPromotion();
}

// Experience from books, for the hero's level.
void RespUpgradeHeroExp(const MSG_RESP_UPGRADE_HEROEXP& m) {
    if (Hero* hero = player().GetHeroById(m.hero)) {
        hero->SetExp(int32_t(m.exp));
        hero->peakExp = m.peakExp;
        refreshTower(*hero);
    }
    player()._reFlashCanPromotion();
    heroLevelStatistics->Collect();
    HeroNews::heroExpChanged();
}

// Experience from books, for the hero's skill.
void RespUpgradeHeroSkillExp(const MSG_RESP_UPGRADE_HEROSKILLEXP& m) {
    if (Hero* hero = player().GetHeroById(m.hero)) {
        const int skillBefore = hero->GetSkillLvl();
        hero->SetSkillExp(m.exp);
        if (skillBefore != hero->GetSkillLvl()) refreshTower(*hero);
    }
    HeroNews::skillExpChanged();
}

// Experience from a running defence of the town.
void RespMosterAwardHeroExp(const MSG_RESP_MOSTERAWARDHEROEXP& m) {
    for (const auto& learned : Message::entries(m.heroes, m.count)) {
        Hero* hero = player().GetHeroById(learned.hero);
        if (!hero) continue;
        // Calculated with unsigned numbers, since servers may send any value, and a signed sum could
        // overflow.
        int32_t& gained = player().defensiveHeroExp[learned.hero];
        gained = int32_t(uint32_t(gained) + learned.exp - uint32_t(hero->GetExp()));
        hero->SetExp(int32_t(learned.exp));
        hero->peakExp = learned.peakExp;
        if (hero->tower) player().towersToRefresh.insert(hero->tower);
    }
    player()._reFlashCanPromotion();
    heroLevelStatistics->Collect();
}

// --- Stars

void RespUpgradeHeroStar(const MSG_RESP_UPGRADEHEROSTAR& m) {
    if (Hero* hero = player().GetHeroById(m.hero)) hero->SetBaseID(m.kind);
    useUp(Message::entries(m.materials, m.count));
    HeroNews::promoted();
    HeroNews::grown();
    player()._reFlashCanPromotion();
}

void RespHeroAwake(const MSG_RESP_HERO_AWAKE& m) {
    if (m.result) return HeroNews::awakeningAnswered(HeroNews::Answer::Refused);
    say(TextAwakened);
    if (Hero* hero = player().GetHeroById(m.hero)) {
        if (const T_HeroAwakeInfo* row = heroSkinTables().GetHeroAwarkInfo(hero->GetBaseID()))
            hero->SetBaseID(row->NextId);
        hero->SetExp(0);
        player().soulArms.CheckEquipSoulArms(*hero);
        if (Building* porch = hero->site ? player().GetBuilding(hero->site) : nullptr)
            player()._bindHeroBase(porch, hero);  // shows his new figure
    }
    useUp(Message::entries(m.materials, m.count));
    Player_SoulArms::Instance()->InitIsNoGetSoulArms();
    HeroNews::awakeningAnswered(HeroNews::Answer::Done);
    HeroNews::grown();
    player()._reFlashCanPromotion();
}

// The hero has reached his next peak level.
void climb(const MSG_RESP_HEROTOPLV_UPGRADE& m) {
    if (Hero* hero = player().GetHeroById(m.hero)) {
        hero->peakExp = m.peakExp;
        hero->SetTopLevel(m.peakLevel);
    }
    const bool atPeak = m.peakLevel && m.peakLevel % StepsOfPeak == 0;
    say(atPeak ? Texts::Done : TextNearerToPeak);
    HeroNews::grown();
}

void RespHeroTopLvUpgrade(const MSG_RESP_HEROTOPLV_UPGRADE& m) {
    using Answer = MSG_RESP_HEROTOPLV_UPGRADE;
    switch (Answer::Result(m.result)) {
        case Answer::Climbed: climb(m); break;
        case Answer::TooPoor: say(TextCantPay); break;
        case Answer::ReadTooLittle: say(TextReadMore); break;
        case Answer::CantYet: say(TextNotStrongEnough); break;
    }
    HeroNews::peakAnswered();
    StepManager::Instance()->checkStep(true);
}

// --- Talents

HeroNews::Answer answerOf(bool done) { return done ? HeroNews::Answer::Done : HeroNews::Answer::Refused; }

void RespFreshTalent(const MSG_RESP_REFRESHHEROTALENT2& m) {
    const bool isFree = m.result == m.OfferedFree;
    if (m.result >= m.Refused || (isFree && m.flag)) return HeroNews::talentRefused();
    if (isFree) player().SetHeroRefreshTalentFreeTime(uint32_t(std::max(m.nextFree, 0)));
    const bool kept = m.result == m.Kept;
    Hero* hero = player().GetHeroById(m.hero);
    if (kept && hero) hero->SetTalentID(m.talent);
    HeroNews::talentCame({.hero = m.hero, .talent = m.talent, .kept = kept});
}

void RespUpgradeTalent(const MSG_RESP_HERO_TALENT_LEVEL_UP& m) {
    if (m.result == m.TooPoor) say(Texts::CostsMore);
    Hero* hero = player().GetHeroById(m.hero);
    if (m.result == m.Learned && hero) hero->SetTalentID(m.talent);
    HeroNews::talentUpgradeAnswered(answerOf(m.result == m.Learned));
}

void RespActiveTalentSkill(const MSG_RESP_ACTIVATE_TALENT2& m) {
    Hero* hero = player().GetHeroById(m.hero);
    if (m.result == m.Done && hero) {
        hero->SetTalentID(m.talent);
        hero->talent2 = m.talent2;
    }
    HeroNews::secondTalentAnswered({.hero = m.hero, .asked = m.kind, .answer = answerOf(m.result == m.Done)});
}

}  // namespace

// When the next talent is free, a bubble above the Calling Bell says so.
void Player::_heroRefreshTalentTimeUpdate(float seconds) {
    if (countDown(m_talentFreeTime, seconds) && GetHeroAltar())
        SceneManager::GetInstance()->GetSelfScene()->SetBuildingGainres(GetHeroAltar());
}

// --- Statistics

void FBHeroLvlStatistics::Collect() {
    if (std::exchange(m_collected, true)) return;
    const auto dayOf = [](time_t time) {
        const std::tm* date = std::gmtime(&time);
        return std::pair(date->tm_mon, date->tm_mday);
    };
    if (g_nLoginTime && dayOf(g_nLoginTime) == dayOf(time_t(player().GetServerTime()))) return;
    SaveLocalFile();  // this sets `g_nLoginTime` to today
    m_counts.clear();
    // Each hero counts for the highest group whose lowest level he has reached.
    constexpr int groups[] = {200, 180, 160, 130, 100};
    for (auto [id, hero] : player().GetHeroList()) {
        const int level = int(hero->GetLvl());
        const auto* group = std::ranges::find_if(groups, [=](int lowest) { return level >= lowest; });
        if (group != std::end(groups)) ++m_counts[*group];
    }
}

void FBHeroLvlStatistics::Update() {
    if (m_counts.empty()) return;
    const auto [level, count] = *m_counts.begin();
    m_counts.erase(m_counts.begin());
    NC::Notify(NC::HeroesGrown, engine::formatText("fb_level:%d&fb_num_items:%d", level, count));
}

void InstallHeroGrowth() {
    Messages::on<MSG_RESP_UPGRADEHERO>(RespUpgradeHero);
    Messages::on<MSG_RESP_UPGRADE_HEROEXP>(RespUpgradeHeroExp);
    Messages::on<MSG_RESP_UPGRADE_HEROSKILLEXP>(RespUpgradeHeroSkillExp);
    Messages::on<MSG_RESP_MOSTERAWARDHEROEXP>(RespMosterAwardHeroExp);
    Messages::on<MSG_RESP_UPGRADEHEROSTAR>(RespUpgradeHeroStar);
    Messages::on<MSG_RESP_HERO_AWAKE>(RespHeroAwake);
    Messages::on<MSG_RESP_HEROTOPLV_UPGRADE>(RespHeroTopLvUpgrade);
    Messages::on<MSG_RESP_REFRESHHEROTALENT2>(RespFreshTalent);
    Messages::on<MSG_RESP_HERO_TALENT_LEVEL_UP>(RespUpgradeTalent);
    Messages::on<MSG_RESP_ACTIVATE_TALENT2>(RespActiveTalentSkill);
}
