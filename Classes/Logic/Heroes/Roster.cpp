// The player's own heroes: their records from the server, the number of places for them, and the chips of the
// manual.
#include <algorithm>
#include <utility>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextHeroWellAgain = 31648 };

bool any(const Player& player, bool (*test)(const Hero&)) {
    const auto& heroes = player.GetHeroList();
    return std::any_of(heroes.begin(), heroes.end(), [=](const auto& entry) { return test(*entry.second); });
}

bool canPromoteAny(const Player& player) {
    return any(player, [](const Hero& hero) { return hero.IsCanPromotion(); });
}

}  // namespace

uint16_t knownHero(uint32_t kind) {
    const bool known = kind <= UINT16_MAX && heroTables().GetHeroInfo(uint16_t(kind));
    // `SomebodyElse` replaces heroes that this edition doesn't have.
    return known ? uint16_t(kind) : uint16_t(SomebodyElse);
}

bool isPrecious(const Hero& hero) {
    return hero.GetLvl() > 1 || hero.GetSkillLvl() > 1 || hero.GetHeroInfo()->Quality == QualityPurple ||
           hero.GetBaseID() == GildedFellow;
}

std::string preciousAmong(std::span<const uint32_t> heroes) {
    std::string names;
    for (uint32_t id : heroes) {
        const Hero* hero = ownHero(id);
        if (hero && isPrecious(*hero))
            names += (names.empty() ? "" : " · ") + GetTextInfo(uint32_t(hero->GetHeroInfo()->NameID));
    }
    return names;
}

void fillHeroExtras(PlayerBase& owner, const MSG_RESP_EXTENDHEROINFOEX& m) {
    for (const auto& entry : Message::entries(m.heroes, m.count)) {
        Hero* hero = owner.GetHeroById(entry.hero);
        if (!hero) continue;
        const auto& lines = entry.inscriptions;
        hero->fallenInLeague = entry.fallen != 0;
        hero->lineup = entry.lineup;
        hero->SetPosyInfo(entry.inscriptionLevel, lines[0], lines[1], lines[2], lines[3]);
    }
}

Hero* Player::SetHeroListData(const MSG_RESP_HEROINFO_TEMPEX& record) {
    if (!record.id) return nullptr;  // an empty record
    const uint16_t kind = knownHero(record.kind);
    Hero* hero = GetHeroById(record.id);
    if (!hero) {
        hero = static_cast<Hero*>(GameObjectManager::Instance()->CreateObject(ObjectHero, kind));
        if (!hero) return nullptr;
        hero->SetID(record.id);
        AddHero(hero);
    }
    hero->SetBaseID(kind);
    hero->SetExp(int32_t(record.exp));
    hero->SetSkillExp(record.skillExp);
    hero->SetTalentID(record.talent);
    hero->talent2 = record.talent2;
    hero->fallenInLeague = false;
    hero->reviveTime = record.reviveTime;
    const uint16_t mark = hero->GetHeroInfo()->Mark;
    hero->SetFateLvl(Player_HeroFate::Instance()->GetHeroFateLv(mark));
    _reflashHeroSkinLvlByHero(mark);
    hero->peakExp = record.peakExp;
    hero->SetTopLevel(record.peakLevel);
    _reflashHeroProtectorLvl(hero);
    soulArms.CheckEquipSoulArms(*hero);
    return hero;
}

void Player::Server_RespHeroInfo(const MSG_RESP_HEROINFOEX& m) {
    // The heroes whom the player has locked are stored on the device, by account.
    const auto locked = g_mapUserCacheData.find(GetUserId());
    for (const MSG_RESP_HEROINFO_TEMPEX& record : Message::entries(m.heroes, m.count)) {
        Hero* hero = SetHeroListData(record);
        if (!hero) continue;
        hero->locked = locked != g_mapUserCacheData.end() && locked->second.contains(record.id);
        constexpr int margin = 10;  // seconds by which the reminder is late
        if (record.reviveTime > margin)
            PlatformImpl::getInstance()->CreateNotification(
                HeroRecovers, record.id,
                engine::formatText(GetTextInfo(TextHeroWellAgain),
                                   GetTextInfo(uint32_t(hero->GetHeroInfo()->NameID))),
                record.reviveTime + margin);
    }
    // Updates the towers, since the message about their heroes may have arrived first.
    for (auto [id, building] : GetBuildingList())
        if (GeBuildingBindHero(id).count) _reFlashBuildingBindHeros(building);
    _reFlashCanPromotion();
}

int Player::GetHeroGridCount() const {
    const T_VipLevelInfo* vip = VipLevels::get().GetVipLevelInfo(GetVipLevel());
    return m_maxHeroes + m_boughtHeroPlaces + (vip ? vip->Hero_Place : 0);
}

int Player::GetEmptyHeroGridNum() const {
    return std::max(GetHeroGridCount() - int(GetHeroList().size()), 0);
}

void Player::ApplyBuildingAttri(int32_t id, bool apply) {
    PlayerBase::ApplyBuildingAttri(id, apply);
    const Building* altar = GetBuilding(id);
    if (!altar || !altar->isA(HouseKind::CallingBell) || !altar->GetBuildLvlInfo()) return;
    const int32_t room = altar->GetBuildLvlInfo()->Hero_Max_Number;
    m_maxHeroes = std::max(m_maxHeroes + (apply ? room : -room), 0);
}

void Player::Server_RespUpdateHeroManual(const MSG_RESP_UPDATE_HEROMANUAL& m) {
    SetHeroManualChip(m.chips.hero, m.chips.count);
}

int Player::GetHeroManualChip(int hero) const {
    auto chips = m_heroChips.find(uint16_t(hero));
    return chips == m_heroChips.end() ? 0 : chips->second;
}

void Player::SetHallow(size_t count, const uint8_t* hallows) {
    m_hallows = {};
    std::copy_n(hallows, std::min(count, m_hallows.size()), m_hallows.begin());
}

void Player::_initHero() {
    PlayerBase::_initHero();
    m_maxHeroes = m_boughtHeroPlaces = 0;
    m_heroChips.clear();
    m_hallows = {};
    m_protectors = {};
    heroSkins.clear();
    m_canPromote = false;
    lostHeroes.clear();
    undecided = {};
    defensiveHeroExp.clear();
    towersToRefresh.clear();
}

void Player::RemoveHeroByID(int64_t id) {
    Hero* hero = id < 0 ? nullptr : GetHeroById(uint32_t(id));
    if (hero) {
        for (int32_t place : {hero->site, hero->totem})
            if (Building* building = GetBuilding(place)) _bindHeroBase(building, nullptr);
        HeroNews::leaves(hero->GetID());
        if (auto locked = g_mapUserCacheData.find(GetUserId());
            locked != g_mapUserCacheData.end() && locked->second.erase(hero->GetID()))
            SaveLocalFile();
    }
    PlayerBase::RemoveHeroByID(id);
    HeroNews::gone();
}

std::vector<Hero*> Player::GetPreferenceHeroes() const {
    std::vector<Hero*> preferred;
    for (int32_t id : UserLocalData::Instance()->heroes(LocalHeroPreference))
        if (Hero* hero = GetHeroById(uint32_t(id)); hero && hero->fights()) preferred.push_back(hero);
    return preferred;
}

void Player::AddPreferenceHero(uint32_t id) {
    HeroIds& preferred = UserLocalData::Instance()->heroes(LocalHeroPreference);
    if (!GetHeroById(id) || std::count(preferred.begin(), preferred.end(), int32_t(id))) return;
    preferred.push_back(int32_t(id));
    UserLocalData::Instance()->SetChanged(LocalHeroPreference);
}

bool Player::RemovePreferenceHero(uint32_t id) {
    HeroIds& preferred = UserLocalData::Instance()->heroes(LocalHeroPreference);
    auto found = std::find(preferred.begin(), preferred.end(), int32_t(id));
    if (found == preferred.end()) return false;
    preferred.erase(found);
    UserLocalData::Instance()->SetChanged(LocalHeroPreference);
    return true;
}

// --- Questions about all heroes

int PlayerBase::GetHeroNumByBaseID(uint16_t kind) const {
    return int(std::count_if(m_heroes.begin(), m_heroes.end(),
                             [=](const auto& entry) { return entry.second->GetBaseID() == kind; }));
}

bool Player::IsCanFightHero(const Hero* hero, HeroPost post, int replacedMark) const {
    return canStand(*this, *hero, post, replacedMark);
}

bool Player::IsHeroAwake() const {
    return any(*this, [](const Hero& hero) { return hero.GetHeroInfo() && hero.GetHeroInfo()->Awake; });
}
bool Player::IsHeroCanPeakLevel() const {
    return any(*this, [](const Hero& hero) { return hero.IsCanPeakLevel(); });
}
bool Player::IsHeroCampOpen() const { return int64_t(GetBattlePower()) >= heroCampTables().campPower(); }
int Player::GetHeroDeathNum() const {
    return int(std::count_if(GetHeroList().begin(), GetHeroList().end(), [](const auto& entry) {
        return entry.second->site && entry.second->reviveTime > 0;
    }));
}

void Player::_reFlashCanPromotion() {
    const bool could = std::exchange(m_canPromote, canPromoteAny(*this));
    if (m_canPromote != could && GetHeroAltar())
        SceneManager::GetInstance()->GetSelfScene()->UpdateHeroUpgrade(GetHeroAltar());
    if (IsHeroCanPeakLevel()) StepManager::Instance()->PushGuideDelayCheck(Guide::HeroTopLevel);
}

void InstallHeroes() {
    InstallHeroBonuses();
    InstallHeroRecruits();
    InstallHeroGrowth();
    InstallHeroTowers();
    Player* player = GetMainPlayer();
    Messages::on<MSG_RESP_HEROINFOEX>([](auto& m) { Owners::of(m.userId)->Server_RespHeroInfo(m); });
    Messages::on<MSG_RESP_HEROMANUALINFO>([=](auto& m) {
        for (HeroChips chips : Message::entries(m.chips, m.count))
            player->SetHeroManualChip(chips.hero, chips.count);
    });
    HomeNews::on(News::TalentRefresh, {[=] { return player->IsHeroRefreshTalentFree(); },
                                       [](Building*) { Screens::show("HeroTalentRefreshFrame"); }});
    HomeNews::on(News::Promotion, {[=] { return canPromoteAny(*player); }});
    Messages::on(*player, &Player::Server_RespUpdateHeroManual);
}
