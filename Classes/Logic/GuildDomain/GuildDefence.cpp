#include "Classes/Logic/GuildDomain/GuildDefence.h"

#include <functional>
#include <map>

#include "Classes/Battle/BattleGround.h"
#include "Classes/Battle/DefenceWaves.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/DomainJobs.h"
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

using DomainJobs::isInDomain;

namespace {

// Locked while the answer to the player's request for a battle is awaited. It isn't a member of
// `GuildDefence`, since `ClearGuildDefendBattle` resets all members.
RequestLock& asked() {
    static RequestLock lock;
    return lock;
}

}  // namespace

void GuildDefence::MyRequestGuildDefend(int level) {
    if (!isInDomain() || !asked().take()) return;
    ClearGuildDefendBattle();
    RequestGuildDefend(level);
}

void GuildDefence::MyRequestGuildDefendVideo(FormBase* back) {
    constexpr int secondsUntilButton = 6;  // then a button appears that leads back
    const auto video = uint32_t(Guild::record().defendRecordVideo);
    if (!isInDomain() || asked().isTaken() || !video) return;
    ClearGuildDefendBattle();
    m_isReplay = true;
    Interlude::show(secondsUntilButton, back);
    VideoFileManager::Instance()->RequestDownload(video, VideoOfGuildDefence);
}

void GuildDefence::ClearGuildDefendBattle() { *this = {}; }
void GuildDefence::stopWaiting() { asked().release(); }

void GuildDefence::stopReplay() {
    if (!m_isReplay) return;
    VideoFileManager::Instance()->RequestBreakoff();
    ClearGuildDefendBattle();
}

void GuildDefence::refuseBattle() {
    ClearGuildDefendBattle();
    replayStarted(false);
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
            fit &= addMonsters(
                waves, group.frame,
                DefenceWave::Soldiers{.id = monster.id, .level = monster.level, .count = monster.count});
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
    if (m.result || !isInDomain()) return;
    if (m_damaged) return refuseBattle();
    m_start = m;
    if (m_isReplay) {
        replayStarted(true);
    } else if (m.video) {
        VideoFileManager* videos = VideoFileManager::Instance();
        if (videos->RequestSaveGuildDefendMsg(m.video, m_recording)) videos->RequestZipFile();
    }
    ChoosePlayer::Instance()->CreateGuildDefendBattle();
}

void GuildDefence::install() {
    // What each message does, both live and in a video.
    static std::map<uint16_t, std::function<void(const Message&)>> handlers;
    const auto on = [this]<class Record>(void (GuildDefence::*act)(const Record&)) {
        const auto handler = [this, act](const Message& message) {
            auto record = message.as<Record>();
            record.head.length = sizeof record;  // videos are only read if all their records are complete
            if (!m_isReplay) m_recording.append(reinterpret_cast<const char*>(&record), sizeof record);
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
        if (m_isReplay && known != handlers.end()) known->second(m);
        return !m_damaged;
    };
    videos->ReplayBack[VideoOfGuildDefence] = [this](ReplayResult result) {
        if (result == NoReplay && m_isReplay) refuseBattle();
    };
    BattleHub::get().modes[StateGuildDefend].waves = [this]() -> const std::vector<DefenceWave>& {
        return m_waves;
    };
}

// --- The battle. The guild's domain takes the place of the enemy's town, although its own heroes defend it

HeroSpec guildHeroIn(const MSG_GUILD_HERO_BATTLE_INFO& record) {
    return {.kind = knownHero(record.kind),
            .id = record.id,
            .level = record.level,
            .skillLevel = record.skillLevel,
            .talent = record.talent};
}

void ChoosePlayer::CreateGuildDefendBattle() {
    const GuildDefence& fight = GetConsortiaPlayer()->defence;
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    ResetAll();
    SceneBattleProcessor::Instance()->EndBattle();
    battles->SetBattleMode({.head = {}, .seed = fight.seed(), .target = MSG_RESP_BATTLE_OPERATION::OfBase});
    forBattle = true;
    SetSceneSkinId(Maps::ClubHill);  // prepares the map for the buildings
    SetName(text(Guild::record().name));
    battles->ReSetTeamId(ownId());  // the guild's heroes fight on the player's side
    // The heroes come first, since porches refer to them.
    for (const MSG_GUILD_HERO_BATTLE_INFO& guildHero : fight.heroes())
        if (Hero* hero = guildHeroIn(guildHero).make()) AddHero(hero);
    for (const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record : fight.buildings()) {
        constexpr bool addToScene = true;
        Building* building = ConsortiaPlayer::makeBuilding(record);
        if (!building) continue;
        building->SetWorkTime(0);  // in a battle, there is no work on buildings
        if (_addBuilding(building, addToScene))
            joinBattle(*building);
        else
            GameObjectManager::Instance()->DestoryObject(building);
    }
    SetConsortiaMySelf(Guild::record());  // for the guild's flag
    GameStateMgr::Instance()->PushGameState(StateGuildDefend);
    if (auto* scene = SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle))
        scene->HideDefenseView();  // the player places no units
    BattleGround::showNight();
    GameAIManager::Instance()->setCurrHome(this);
}
