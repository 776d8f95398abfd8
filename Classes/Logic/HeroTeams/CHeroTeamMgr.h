// The player's line-ups, as the hero screens ask for them. What changes them and sends them to the server
// isn't built yet.
#pragma once

#include <cstdint>

class FormBase;
class Hero;

enum EType_Team { TeamHome = 0, TeamSandTable = 1, TeamInDungeon = 2, TeamUncharted = 3, TeamAny = 4 };

class CHeroTeamMgr {
public:
    static CHeroTeamMgr* Instance();

    // In any of the three line-ups of that kind.
    bool IsHeroInTeam(EType_Team kind, const Hero& hero) const;
    void GotoTeamSetting(EType_Team kind, FormBase* screen);
    void GotoTeamSettingWithHero(EType_Team kind, int32_t hero, FormBase* screen);
};
