// The player's own heroes: how they arrive, how many there is room for, and the chips of their manual.
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Home/HomeNews.h"
#include "Classes/Logic/Items/CItemMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/MsgInfoFrame.h"

namespace {

constexpr uint32_t TextHeroPlace = 42006;
constexpr uint16_t SomebodyElse = 441;  // stands in for heroes that this edition doesn't know

struct MSG_RESP_HEROINFOEX {  // 1559
    MsgHead head;
    int16_t count;
    int16_t spare6;
    int64_t userId;
    int64_t spare16;
    MSG_RESP_HEROINFO_TEMPEX heroes[41];
};
static_assert(sizeof(MSG_RESP_HEROINFOEX) == 1008);

struct HeroChips {
    uint16_t hero, count;
};

struct MSG_RESP_HEROMANUALINFO {  // 1552
    MsgHead head;
    int16_t count;
    uint8_t spare[10];
    HeroChips chips[252];
};
static_assert(sizeof(MSG_RESP_HEROMANUALINFO) == MaxMessage);

struct MSG_RESP_HEROAC_INFO {  // 6095
    MsgHead head;
    uint8_t spare[265];
    uint8_t neededCards;
    uint8_t closed;
    uint8_t spare271[409];
};
static_assert(sizeof(MSG_RESP_HEROAC_INFO) == 680);

}  // namespace

void Player::SetHeroListData(const MSG_RESP_HEROINFO_TEMPEX& record) {
    const uint16_t kind = StaticDB::Instance()->GetHeroInfo(record.kind) ? record.kind : SomebodyElse;
    Hero* hero = GetHeroById(record.id);
    if (!hero) {
        hero = static_cast<Hero*>(GameObjectManager::Instance()->CreateObject(ObjectHero, kind));
        if (!hero) return;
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
}

void Player::Server_RespHeroInfo(const Message& message) {
    auto m = message.as<MSG_RESP_HEROINFOEX>();
    const auto locked = g_mapUserCacheData.find(GetUserId());
    for (const MSG_RESP_HEROINFO_TEMPEX& record : Message::entries(m.heroes, m.count)) {
        SetHeroListData(record);
        if (Hero* hero = GetHeroById(record.id))
            hero->locked = locked != g_mapUserCacheData.end() && locked->second.contains(record.id);
    }
}

int Player::GetEmptyHeroGridNum() const {
    return std::max(m_maxHeroes + m_boughtHeroPlaces - int(GetHeroList().size()), 0);
}

void Player::ApplyBuildingAttri(int32_t id, bool apply) {
    PlayerBase::ApplyBuildingAttri(id, apply);
    const Building* altar = GetBuilding(id);
    if (!altar || !altar->is(0, 2) || !altar->GetBuildLvlInfo()) return;
    const int32_t room = altar->GetBuildLvlInfo()->Hero_Max_Number;
    m_maxHeroes = std::max(m_maxHeroes + (apply ? room : -room), 0);
}

void Player::Server_RespUpdateHeroManual(const Message& message) {
    struct MSG_RESP_UPDATE_HEROMANUAL {  // 1553
        MsgHead head;
        HeroChips chips;
    };
    auto m = message.as<MSG_RESP_UPDATE_HEROMANUAL>();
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

void Player::CheckLimitedRecruit(int callingCards) {
    auto offer = GetReply<MSG_RESP_HEROAC_INFO>(6095);
    // Empty until the offer has come.
    if (offer.neededCards && !offer.closed && callingCards >= offer.neededCards) limitedRecruitReady = true;
}

void Player::_initHero() {
    PlayerBase::_initHero();
    m_maxHeroes = m_boughtHeroPlaces = 0;
    m_heroChips.clear();
    m_hallows = {};
    m_protectors = {};
    limitedHeroes.clear();
    limitedRecruitReady = false;
}

std::vector<Hero*> Player::GetPreferenceHeroes() const {
    std::vector<Hero*> preferred;
    for (int32_t id : UserLocalData::Instance()->heroes(LocalHeroPreference))
        if (Hero* hero = GetHeroById(uint32_t(id));
            hero && hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight)
            preferred.push_back(hero);
    return preferred;
}

void InstallHeroes() {
    InstallHeroBonuses();
    Player* player = GetMainPlayer();
    Messages::on(1559, [=](const Message& message) {
        if (message.as<MSG_RESP_HEROINFOEX>().userId == player->GetUserId())
            player->Server_RespHeroInfo(message);
    });
    Messages::on(1552, [=](const Message& message) {
        auto m = message.as<MSG_RESP_HEROMANUALINFO>();
        for (HeroChips chips : Message::entries(m.chips, m.count))
            player->SetHeroManualChip(chips.hero, chips.count);
    });
    Messages::on(1513, [=](const Message& message) {
        struct MSG_RESP_ADDHEROGRID {
            MsgHead head;
            uint8_t places;
        };
        MsgInfoFrame::Instance()->ShowMsgWithTextID(TextHeroPlace);
        player->SetUnlockedHeroGridNum(message.as<MSG_RESP_ADDHEROGRID>().places);
    });
    // The screen of the limited recruitment reads it again.
    Messages::on(6095, [=](const Message& message) {
        player->KeepReply(message);
        player->CheckLimitedRecruit(CItemMgr::Instance()->GetItemNumByID(CallingCard));
    });
    const auto recruits = [](Building*) { Screens::show("HeroFrame_Recruit"); };
    HomeNews::on(News::Recruit, {[=] { return player->IsHeroRecruitFree(); }, recruits});
    HomeNews::on(News::LimitedRecruit, {[=] { return player->limitedRecruitReady; }, recruits});
    HomeNews::on(News::TalentRefresh, {[=] { return player->IsHeroRefreshTalentFree(); },
                                       [](Building*) { Screens::show("HeroTalentRefreshFrame"); }});
    HomeNews::on(News::Promotion, {[=] {
                     const auto& heroes = player->GetHeroList();
                     return std::any_of(heroes.begin(), heroes.end(),
                                        [](const auto& hero) { return hero.second->IsCanPromotion(); });
                 }});
    Messages::on(1553, [=](const Message& message) { player->Server_RespUpdateHeroManual(message); });
}
