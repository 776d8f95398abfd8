#include "Classes/Logic/GuildDomain/GuildDefence.h"

#include <functional>
#include <map>

#include "Classes/Battle/BattleGround.h"
#include "Classes/Battle/DefenceWaves.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Interlude.h"

namespace {
bool isThere() { return GameLogic::Instance()->GetState() == StateGuildDomain; }

// Taken while the player's request for a battle waits for its answer.
RequestLock& asked() {
    static RequestLock lock;
    return lock;
}
}  // namespace

void GuildDefence::MyRequestGuildDefend(int level) {
    if (!isThere() || !asked().take()) return;
    ClearGuildDefendBattle();
    RequestGuildDefend(level);
}

void GuildDefence::MyRequestGuildDefendVideo(FormBase* back) {
    constexpr int waitsAtLeast = 6;  // seconds
    const auto video = uint32_t(Guild::record().defendRecordVideo);
    if (!isThere() || asked().isTaken() || !video) return;
    ClearGuildDefendBattle();
    m_replays = true;
    Interlude::show(waitsAtLeast, back);
    VideoFileManager::Instance()->RequestDownload(video, VideoOfGuildDefence);
}

void GuildDefence::ClearGuildDefendBattle() { *this = {}; }
void GuildDefence::forget() { asked().release(); }

void GuildDefence::stopReplay() {
    if (!m_replays) return;
    VideoFileManager::Instance()->RequestBreakoff();
    ClearGuildDefendBattle();
}

void GuildDefence::cantBeShown() {
    ClearGuildDefendBattle();
    replayed(false);
}

// --- Messages about a battle

void GuildDefence::ServerRespGuildDefendBuild(const MSG_RESP_GUILD_DEFEND_BUILD& m) {
    for (const auto& building : Message::entries(m.buildings, m.count)) m_buildings.push_back(building);
}

void GuildDefence::ServerRespGuildDefendHero(const MSG_RESP_GUILD_DEFEND_HERO& m) {
    for (const auto& hero : Message::entries(m.heroes, m.count)) m_heroes.push_back(hero);
}

bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER& m) {
    bool fit = true;
    for (const auto& group : Message::entries(m.groups, m.count))
        for (const auto& monster : Message::entries(group.monsters, group.count))
            fit &= addMonsters(waves, group.frame,
                               DefenceWave::Soldiers{monster.id, monster.level, monster.count});
    return fit;
}

bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_GUILD_DEFEND_MONSTER_HERO& m) {
    bool fit = true;
    for (const auto& group : Message::entries(m.groups, m.count))
        for (const auto& monster : Message::entries(group.monsters, group.count))
            fit &= addMonsters(waves, group.frame,
                               DefenceWave::Heroes{.firstId = monster.firstId,
                                                   .kind = monster.kind,
                                                   .talent = monster.talent,
                                                   .level = monster.level,
                                                   .skillLevel = monster.skillLevel,
                                                   .count = monster.count});
    return fit;
}

void GuildDefence::ServerRespGuildDefendMonsterSoldier(const MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER& m) {
    m_damaged |= !addMonsters(m_waves, m);
}

void GuildDefence::ServerRespGuildDefendMonsterHero(const MSG_RESP_GUILD_DEFEND_MONSTER_HERO& m) {
    m_damaged |= !addMonsters(m_waves, m);
}

// Handles the last message, which starts the battle, both live and in a video.
void GuildDefence::ServerRespGuildDefend(const MSG_RESP_GUILD_DEFEND& m) {
    asked().release();
    if (m.result || !isThere()) return;
    if (m_damaged) return cantBeShown();
    m_start = m;
    if (m_replays) {
        replayed(true);
    } else if (m.video) {
        VideoFileManager* videos = VideoFileManager::Instance();
        if (videos->RequestSaveGuildDefendMsg(m.video, m_video)) videos->RequestZipFile();
    }
    ChoosePlayer::Instance()->CreateGuildDefendBattle();
}

void GuildDefence::install() {
    // What each message does, both live and in a video.
    static std::map<uint16_t, std::function<void(const Message&)>> handlers;
    const auto on = [this]<class Record>(void (GuildDefence::*act)(const Record&)) {
        const auto handler = [this, act](const Message& message) {
            auto record = message.as<Record>();
            record.head.length = sizeof record;
            if (!m_replays) m_video.append(reinterpret_cast<const char*>(&record), sizeof record);
            (this->*act)(record);
        };
        handlers[numberOf<Record>] = handler;
        Messages::on(numberOf<Record>, handler);
    };
    on(&GuildDefence::ServerRespGuildDefendBuild);
    on(&GuildDefence::ServerRespGuildDefendHero);
    on(&GuildDefence::ServerRespGuildDefendMonsterSoldier);
    on(&GuildDefence::ServerRespGuildDefendMonsterHero);
    on(&GuildDefence::ServerRespGuildDefendResult);
    on(&GuildDefence::ServerRespGuildDefend);
    VideoFileManager* videos = VideoFileManager::Instance();
    videos->guildDefence = [this](const Message& m) {
        const auto known = handlers.find(m.id());
        if (m_replays && known != handlers.end()) known->second(m);
        return !m_damaged;
    };
    videos->ReplayBack[VideoOfGuildDefence] = [this](ReplayResult result) {
        if (result == NoReplay && m_replays) cantBeShown();
    };
    BattleHub::get().modes[StateGuildDefend].waves = [this]() -> const std::vector<DefenceWave>& {
        return m_waves;
    };
}

// --- The battle. The guild's domain is stored as the enemy's town, although its own heroes defend it

HeroSpec guildHeroIn(const MSG_GUILD_HERO_BATTLE_INFO& record) {
    return {.kind = knownHero(record.kind),
            .id = record.id,
            .level = record.level,
            .skillLevel = record.skillLevel,
            .talent = record.talent};
}

static Building* buildingOf(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record) {
    auto* building =
        static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, record.baseId()));
    if (!building) return nullptr;
    building->SetID(record.id);
    building->SetPos(record.x, record.y);
    building->SetLvl(uint8_t(record.level + 1));
    building->SetWorkTime(0);
    building->SetStored(record.value);
    return building;
}

void ChoosePlayer::CreateGuildDefendBattle() {
    const GuildDefence& fight = GetConsortiaPlayer()->defence;
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    ResetAll();
    SceneBattleProcessor::Instance()->EndBattle();
    battles->SetBattleMode({.head = {}, .seed = fight.seed(), .target = MSG_RESP_BATTLE_OPERATION::OfBase});
    forBattle = true;
    SetSceneSkinId(Maps::ClubHill);
    SetName(text(Guild::record().name));
    battles->ReSetTeamId(ownId());
    for (const MSG_GUILD_HERO_BATTLE_INFO& guildHero : fight.heroes())
        if (Hero* hero = guildHeroIn(guildHero).make()) AddHero(hero);
    for (const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record : fight.buildings()) {
        Building* building = buildingOf(record);
        if (!building) continue;
        if (_addBuilding(building, true))
            joinBattle(*building);
        else
            GameObjectManager::Instance()->DestoryObject(building);
    }
    SetConsortiaMySelf(Guild::record());
    GameStateMgr::Instance()->PushGameState(StateGuildDefend);
    if (auto* scene = SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle))
        scene->HideDefenseView();  // the player places no units
    BattleGround::showNight();
    GameAIManager::Instance()->setCurrHome(this);
}
