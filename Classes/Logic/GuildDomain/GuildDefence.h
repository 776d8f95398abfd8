// The nights on which Grumbles attack the guild's domain. The server decides the result, and sends all that
// is needed to show the battle: buildings, heroes and waves of monsters. The member who has started it sees
// it live, the others as a video, which contains the same messages.
#pragma once

#include <string>
#include <vector>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Platform/base/Signal.h"

class FormBase;
class Message;

// Add the monsters of a message to the waves. False if there are more than any real night can have.
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER& m);
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_GUILD_DEFEND_MONSTER_HERO& m);
// Returns the data from which a guild hero is created.
HeroSpec guildHeroIn(const MSG_GUILD_HERO_BATTLE_INFO& record);

class GuildDefence {
public:
    static inline Signal<bool> replayStarted;  // false: a video or a live battle can't be shown

    void install();  // registers the handlers of its messages

    // These two do nothing outside the domain, or while an earlier request for a battle waits for its answer.
    void MyRequestGuildDefend(int level);            // `level`: the number of the night
    void MyRequestGuildDefendVideo(FormBase* back);  // `back` opens again if the player cancels

    void ClearGuildDefendBattle();  // forgets the battle that is shown, or that loads
    void stopWaiting();             // no longer waits for the answer to a request
    void stopReplay();              // cancels the loading of a video

    // --- The battle that is shown
    uint32_t seed() const { return m_start.seed; }
    bool isWon() const { return m_won; }          // whether the guild wins in the end
    bool isReplay() const { return m_isReplay; }  // whether it is a video
    const std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP>& buildings() const { return m_buildings; }
    const std::vector<MSG_GUILD_HERO_BATTLE_INFO>& heroes() const { return m_heroes; }
    const std::vector<DefenceWave>& waves() const { return m_waves; }

private:
    void ServerRespGuildDefendBuild(const MSG_RESP_GUILD_DEFEND_BUILD& m);
    void ServerRespGuildDefendHero(const MSG_RESP_GUILD_DEFEND_HERO& m);
    void ServerRespGuildDefendMonsterSoldier(const MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER& m);
    void ServerRespGuildDefendMonsterHero(const MSG_RESP_GUILD_DEFEND_MONSTER_HERO& m);
    void ServerRespGuildDefendResult(const MSG_RESP_GUILD_DEFEND_RESULT& m) { m_won = m.win; }
    void ServerRespGuildDefend(const MSG_RESP_GUILD_DEFEND& m);
    void refuseBattle();  // called for a battle that can't be shown

    bool m_isReplay = false;
    bool m_damaged = false;  // the messages contain more monsters than a real night can have
    MSG_RESP_GUILD_DEFEND m_start{};
    bool m_won = false;
    std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP> m_buildings;
    std::vector<MSG_GUILD_HERO_BATTLE_INFO> m_heroes;
    std::vector<DefenceWave> m_waves;
    std::string m_recording;  // the messages of a live battle, to be saved as a video
};
