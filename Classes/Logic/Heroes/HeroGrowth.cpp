// Applies the server's messages about heroes' experience, stars and talents.
#include <algorithm>
#include <ctime>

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

// Updates the strength of the tower that a hero is in.
void refreshTower(const Hero& hero) {
    if (Building* tower = hero.tower ? player().GetBuilding(hero.tower) : nullptr)
        player()._reFlashBuildingBindHeros(tower);
}

template <class Ids>
void remove(const Ids& materials) {
    for (auto id : materials) player().RemoveHeroByID(int64_t(id));
}

// --- Experience

// Experience from other heroes, who are used up.
void RespUpgradeHero(const MSG_RESP_UPGRADEHERO& m) {
    remove(Message::entries(m.materials, m.count));
    if (Hero* hero = player().GetHeroById(m.hero)) {
        const int skill = hero->GetSkillLvl();
        hero->SetBaseID(m.kind);
        hero->SetExp(int32_t(m.exp));
        hero->SetSkillExp(m.skillExp);
        hero->peakExp = m.peakExp;
        hero->SetTopLevel(m.peakLevel);
        if (skill != hero->GetSkillLvl()) refreshTower(*hero);
    }
    HeroNews::grown();
    player()._reFlashCanPromotion();
}

// Experience from books.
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

void RespUpgradeHeroSkillExp(const MSG_RESP_UPGRADE_HEROSKILLEXP& m) {
    if (Hero* hero = player().GetHeroById(m.hero)) {
        const int level = hero->GetSkillLvl();
        hero->SetSkillExp(m.exp);
        if (level != hero->GetSkillLvl()) refreshTower(*hero);
    }
    HeroNews::skillExpChanged();
}

// Experience from a running defence of the town.
void RespMosterAwardHeroExp(const MSG_RESP_MOSTERAWARDHEROEXP& m) {
    for (const auto& learned : Message::entries(m.heroes, m.count)) {
        Hero* hero = player().GetHeroById(learned.hero);
        if (!hero) continue;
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
    remove(Message::entries(m.materials, m.count));
    HeroNews::promoted();
    HeroNews::grown();
    player()._reFlashCanPromotion();
}

void RespHeroAwake(const MSG_RESP_HERO_AWAKE& m) {
    if (m.result) return HeroNews::awoken(HeroNews::Answer::Refused);
    say(TextAwakened);
    if (Hero* hero = player().GetHeroById(m.hero)) {
        if (const T_HeroAwakeInfo* row = heroSkinTables().GetHeroAwarkInfo(hero->GetBaseID()))
            hero->SetBaseID(row->NextId);
        hero->SetExp(0);
        player().soulArms.CheckEquipSoulArms(*hero);
        if (Building* porch = hero->site ? player().GetBuilding(hero->site) : nullptr)
            player()._bindHeroBase(porch, hero);  // shows his new figure
    }
    remove(Message::entries(m.materials, m.count));
    Player_SoulArms::Instance()->InitIsNoGetSoulArms();
    HeroNews::awoken(HeroNews::Answer::Done);
    HeroNews::grown();
    player()._reFlashCanPromotion();
}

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

HeroNews::Answer answer(bool done) { return done ? HeroNews::Answer::Done : HeroNews::Answer::Refused; }

void RespFreshTalent(const MSG_RESP_REFRESHHEROTALENT2& m) {
    using Answer = MSG_RESP_REFRESHHEROTALENT2;
    const bool refusedFree = m.result == Answer::OfferedFree && m.flag;
    if (m.result == Answer::OfferedFree && !refusedFree)
        player().SetHeroRefreshTalentFreeTime(uint32_t(std::max(m.nextFree, 0)));
    Hero* hero = player().GetHeroById(m.hero);
    if (m.result == Answer::Kept && hero) hero->SetTalentID(m.talent);
    if (m.result < Answer::Refused && !refusedFree)
        HeroNews::talentCame({m.hero, m.talent, m.result == Answer::Kept});
    else
        HeroNews::talentRefused();
}

void RespUpgradeTalent(const MSG_RESP_HERO_TALENT_LEVEL_UP& m) {
    if (m.result == m.TooPoor) say(Texts::CostsMore);
    Hero* hero = player().GetHeroById(m.hero);
    if (m.result == m.Learned && hero) hero->SetTalentID(m.talent);
    HeroNews::talentRaised(answer(m.result == m.Learned));
}

void RespActiveTalentSkill(const MSG_RESP_ACTIVATE_TALENT2& m) {
    Hero* hero = player().GetHeroById(m.hero);
    if (m.result == m.Done && hero) {
        hero->SetTalentID(m.talent);
        hero->talent2 = m.talent2;
    }
    HeroNews::secondTalent({m.hero, m.kind, answer(m.result == m.Done)});
}

}  // namespace

void Player::_heroRefreshTalentTimeUpdate(float seconds) {
    if (countDown(m_talentFreeTime, seconds) && GetHeroAltar())
        SceneManager::GetInstance()->GetSelfScene()->SetBuildingGainres(GetHeroAltar());
}

// --- Statistics

void FBHeroLvlStatistics::Collect() {
    if (std::exchange(m_collected, true)) return;
    const auto day = [](time_t time) {
        const std::tm* date = std::gmtime(&time);
        return std::pair(date->tm_mon, date->tm_mday);
    };
    if (g_nLoginTime && day(g_nLoginTime) == day(time_t(player().GetServerTime()))) return;
    SaveLocalFile();  // this sets `g_nLoginTime` to today
    m_counts.clear();
    for (auto [id, hero] : player().GetHeroList())
        for (int lowest : {200, 180, 160, 130, 100})
            if (int(hero->GetLvl()) >= lowest) {
                ++m_counts[lowest];
                break;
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
