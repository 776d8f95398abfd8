// The map of a war for territory, in which the player's guild fights. The tests send the servers' messages
// about forts and line-ups themselves.
#pragma once

#include <cstdint>
#include <utility>

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/UI/Territory/TerritoryFrame.h"
#include "tests/support/GameTest.h"

struct TerritoryTest : GameTest {
    using War = ConsortiaTerritoryMgr;
    // Forts of the sample map. The first four are on the shortest path from the guild's camp to the castle.
    enum : uint8_t {
        OwnCamp = 1,
        OnTheWay = 5,
        BeforeCastle = 11,
        Castle = 15,
        BehindCastle = 14,
        Elsewhere = 6
    };
    static constexpr uint32_t Nobody = 0, Others = 77, Third = 78;  // ids of guilds
    static constexpr uint8_t ItsHero = 9;                           // the hero of the first line-up
    static constexpr int MenuMoves = 15;  // frames in which the menu of a fort opens or closes

    TerritoryTest() {
        constexpr int32_t soupClub = 1;
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
        RequestJoinConsortia(soupClub);
        until([] { return Guild::isMember(); });
        own = uint32_t(Guild::record().guildId);
        war.MyRequestTerritoryTime();
        until([this] { return war.time().phase == War::Fights; });
        war.GotoTerritoryWorld();
        until([this] { return war.mapState() == War::OnMap && map->IsShow(); });
    }
    ~TerritoryTest() override { war.Clear(); }

    // Reports that the first line-up has arrived at a fort.
    enum Purpose { Stays, PassesThrough };
    void arrive(uint8_t fort, Purpose purpose = Stays) {
        MSG_RESP_TERRITORY_UPDATE_LINEUP m{};
        m.lineup.fort = fort;
        m.lineup.transit = purpose == PassesThrough;
        m.lineup.count = 1;
        m.lineup.heroes[0].hero = ItsHero;
        m.lineup.heroes[0].cell = 1;
        receive(m);
    }
    // Reports that the first line-up has lost all its heroes.
    static void loseHeroes() { receive(MSG_RESP_TERRITORY_UPDATE_LINEUP{}); }
    // Reports which guild holds a fort, and which one attacks it.
    static void hold(uint8_t fort, uint32_t guild, uint32_t attacker = Nobody) {
        MSG_RESP_TERRITORY_UPDATE_FORT m{};
        m.fort = {.fort = fort, .isFought = attacker != Nobody, .attacker = attacker, .holder = guild};
        receive(m);
    }
    void sendPhase(MSG_RESP_TERRITORY_TIME::Phase phase, uint32_t seconds, uint16_t reward = 0) {
        MSG_RESP_TERRITORY_TIME m{};
        m.userId = player->GetUserId();
        m.seconds = seconds;
        m.phase = phase;
        m.reward = reward;
        receive(m);
    }

    War& war = *War::Instance();
    TerritoryFrame* map = TerritoryFrame::Instance();
    uint32_t own = 0;  // id of the player's guild
};
