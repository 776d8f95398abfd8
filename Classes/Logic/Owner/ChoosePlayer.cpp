#include "Classes/Logic/Owner/ChoosePlayer.h"

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "engine/render/Texture.h"

void ChoosePlayer::ResetAll() {
    // First ends the battle that may still run, since its units are deleted.
    if (forBattle) {
        GameAIManager::Instance()->endBattle();
        SceneBattleProcessor::Instance()->EndBattle();
    }
    if (IScene* scene = SceneManager::GetInstance()->FindScene(SceneKind::Battle)) scene->ResetAll();
    PlayerBase::ResetAll();
    forBattle = false;
    m_protectors = {};
}

void ChoosePlayer::SetGuildFlag(const std::string& guild, uint8_t banner) {
    MSG_RESP_CONSORTIAMYSELF flag = GetConsortiaMySelf();
    flag.guildId = guild.empty() ? NoGuild : 0;  // the guild's id is unknown
    flag.banner = banner;
    ::setText(flag.name, guild);
    // Preloads the flag, since it is visible as soon as the town is shown.
    if (const T_CorpsBannerInfo* row = guildTables().GetCorpsBannerInfo(banner))
        engine::TextureCache::preload(row->ImageIcon);
    SetConsortiaMySelf(flag);
}

void ChoosePlayer::SetSceneSkinId(int32_t skin) { PlayerBase::SetSceneSkinId(prepareGround(skin)); }

void ChoosePlayer::SetPlunderSacle(float scale) {
    PlayerBase::SetPlunderSacle(scale);
    countStores();
}

void ChoosePlayer::UpdatePlayerData(E_UpdatePlayerType type) {
    if (!forBattle) return;
    for (BattleScreen* screen : BattleHub::get().screens) screen->UpdatePlayerStorage(type);
}

uint16_t ChoosePlayer::GetProtectorLvl(int race) const {
    return isRace(race) ? m_protectors[size_t(race - 1)] : uint16_t(0);
}

// --- Buildings

void ChoosePlayer::Server_RespBuildingInfo(const MSG_RESP_BUILDINGINFO& m) {
    constexpr bool addToScene = true;
    for (const BuildingEntry& entry : Message::entries(m.buildings, m.count)) {
        Building* building = addBuilding(entry, addToScene);
        if (building && forBattle) joinBattle(*building);
    }
}

void ChoosePlayer::Server_RespBuildingBindHero(const MSG_RESP_BUILDINGBINDHERO& message) {
    PlayerBase::Server_RespBuildingBindHero(message);
    if (forBattle) joinTowers(message);
}

// --- Soldiers

void ChoosePlayer::Server_RespSoldierLevel(const MSG_RESP_SOLDIERLEVEL& m) {
    for (const auto& entry : Message::entries(m.levels, m.count))
        m_soldierLevels[entry.soldier] = uint8_t(entry.level + 1);  // the message counts levels from 0
}

void ChoosePlayer::Server_RespSoldierInfo(const MSG_RESP_SOLDIERINFO& m) {
    for (SoldierCount entry : Message::entries(m.soldiers, m.count)) {
        m_trained[m.barracks][entry.soldier] = entry.count;
        addSoldiers(m.barracks, entry.soldier, entry.count, forBattle);
    }
}

// --- Heroes

void ChoosePlayer::Server_RespHeroInfo(const MSG_RESP_HEROINFOEX& m) {
    for (const MSG_RESP_HEROINFO_TEMPEX& record : Message::entries(m.heroes, m.count)) {
        Hero* hero = HeroSpec::of(record).make();
        if (!hero) continue;
        if (const int race = hero->GetHeroInfo()->Race; isRace(race))
            hero->SetProtectorLv(uint8_t(GetProtectorLvl(race)));
        AddHero(hero);
    }
}

void ChoosePlayer::Server_RespExtendHeroinfo(const MSG_RESP_EXTENDHEROINFOEX& m) { fillHeroExtras(*this, m); }

void ChoosePlayer::Server_RespExtendHeroinfo2(const MSG_RESP_HEROEXTENDINFO2& m) {
    for (const auto& entry : Message::entries(m.heroes, m.count))
        if (Hero* hero = GetHeroById(entry.hero)) hero->hallow = entry.hallow;
}

// All heroes of a family have the same fate level.
void ChoosePlayer::Server_RespChoosePlayerHeroInfo(const MSG_RESP_CHOOSEPLAYERHEROINFO& m) {
    for (const auto& entry : Message::entries(m.heroes, m.count)) {
        const T_HeroInfo* row = heroTables().GetHeroInfo(entry.kind);
        if (!row) continue;
        for (auto [id, hero] : GetHeroList())
            if (hero->GetHeroInfo()->Mark == row->Mark) hero->SetFateLvl(entry.fate);
    }
}

void ChoosePlayer::Server_RespChooseProtectorsInfo(const MSG_RESP_CHOOSEPROTECTORSINFO& m) {
    std::copy(std::begin(m.levels), std::end(m.levels), m_protectors.begin());
}

ChoosePlayer* ChoosePlayer::Instance() {
    static auto* player = new ChoosePlayer;
    return player;
}

void InstallChoosePlayer() {
    constexpr int extrasOfOthers = 1535;
    ChoosePlayer* other = ChoosePlayer::Instance();
    Owners::on(OwnerKind::Chosen, other);
    Messages::on(extrasOfOthers, *other, &ChoosePlayer::Server_RespExtendHeroinfo);
    Messages::on(*other, &ChoosePlayer::Server_RespExtendHeroinfo2);
    Messages::on(*other, &ChoosePlayer::Server_RespChoosePlayerHeroInfo);
    Messages::on(*other, &ChoosePlayer::Server_RespChooseProtectorsInfo);
}
