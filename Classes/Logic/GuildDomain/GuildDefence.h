// The nights on which the guild's hill is attacked. The servers decide how one ends, and send all that it
// takes to show it: houses, guides, the waves of monsters. A member watches it live, or again as a video,
// which is made of the same messages.
#pragma once

#include <string>
#include <vector>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Net/GuildDomainRecords.h"
#include "Classes/Platform/base/Signal.h"

class FormBase;
class Message;

// Whom a night brings. False when so many come altogether that somebody has made them up.
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER& m);
bool addMonsters(std::vector<DefenceWave>& waves, const MSG_RESP_GUILD_DEFEND_MONSTER_HERO& m);
HeroSpec guildHeroIn(const MSG_GUILD_HERO_BATTLE_INFO& record);

class GuildDefence {
public:
    static inline Signal<bool> replayed;  // the video plays, or there is none to see

    void install();

    void MyRequestGuildDefend(int level);
    void MyRequestGuildDefendVideo(FormBase* back);  // shown again by whoever doesn't wait for it
    void ClearGuildDefendBattle();
    void forget();      // the player has left
    void stopReplay();  // he doesn't want to wait for it any more

    // --- The fight that is shown
    uint32_t seed() const { return m_start.seed; }
    bool isWon() const { return m_won; }
    bool isReplay() const { return m_replays; }  // he looks on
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
    void hear(const Message& message);
    void cantBeShown();

    bool m_replays = false;
    bool m_damaged = false;  // more monsters come than any night can have
    MSG_RESP_GUILD_DEFEND m_start{};
    bool m_won = false;
    std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP> m_buildings;
    std::vector<MSG_GUILD_HERO_BATTLE_INFO> m_heroes;
    std::vector<DefenceWave> m_waves;
    std::string m_video;  // as it came
};
