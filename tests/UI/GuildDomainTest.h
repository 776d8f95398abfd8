// The domain of a guild, a hill with buildings of its own. The player has founded the guild and leads it.
#pragma once

#include <cstddef>
#include <cstdint>

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "tests/support/GameTest.h"

struct GuildDomainTest : GameTest {
    static constexpr int32_t Hall = 1, Shop = 4, Porch = 7, Hedge = 10;  // ids of buildings on the hill
    static constexpr size_t HousesAtFirst = 15;
    static constexpr int WindowOpens = 8;  // frames

    GuildDomainTest() {
        constexpr int banner = 37, neededPower = 500;
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
        RequestCreateConsortia("Ladle Lovers", "Ladles up!", banner, neededPower);
        until([] { return Guild::isLeader(); });
    }

    void go() {
        hill->GoToDomain(Guild::record());
        ASSERT_TRUE(until([this] { return hill->isOpen(); }));
    }
    void comeHome() {
        hill->ReturnHome();
        until([this] { return game->GetState() == StateMainCity; });
    }
    Building* house(int32_t id) { return hill->GetBuilding(id); }

    ConsortiaPlayer* hill = GetConsortiaPlayer();
};
