// Tilda of Fogwick, as the servers know her.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "Classes/Net/HeroRecords.h"
#include "server/SampleMail.h"
#include "server/SampleTown.h"

class SampleAccount {
public:
    SampleAccount();

    int64_t userId = 1001;
    std::string name = "Tilda";
    std::string accessKey = "tilda-of-fogwick";
    int32_t money = 180'000, crystal = 150'000, credit = 2'500, honor = 12'000;
    std::vector<MSG_RESP_HEROINFO_TEMPEX> crew;  // her heroes
    std::map<uint16_t, uint16_t> luggage;        // counts by item
    uint8_t heroPlaces = 20, petOwner = 0;
    SampleMail mail;

    // Her base, in messages that the client takes in this order or another.
    SampleTown town;
    std::vector<std::string> buildings() const { return town.messages(userId); }
    std::vector<std::string> soldiers() const;
    std::string soldierLevels() const;
    std::string heroes() const;
    std::string dungeons() const;
    std::string pets() const;
    std::string spells() const;
    std::string bag() const;
    std::string pedlars() const;
    std::string roleInfo(bool mayResume) const;

    // What one of the player's values is now.
    enum : uint8_t { Coins = 0, Ribbons = 1, Dew = 2 };
    static std::string purse(uint8_t kind, int32_t value);

    // The new value of what she has been given more of.
    std::string giveMoney(int32_t amount) { return purse(Coins, money += amount); }
    std::string giveCrystal(int32_t amount) { return purse(Dew, crystal += amount); }
    std::string put(uint16_t item, int change);

    // The answers to a mill or press that is emptied; none for other buildings.
    std::vector<std::string> gather(int32_t building);
    // What a pedlar has made, once or twice. He takes his tent down then.
    std::vector<std::string> takeFromPedlar(const std::string& request);
    // To requests about heroes; none to others.
    std::vector<std::string> answerHeroes(uint16_t request, const std::string& message);

private:
    MSG_RESP_HEROINFO_TEMPEX* hero(uint32_t id);
    const MSG_RESP_HEROINFO_TEMPEX& welcome(uint16_t kind);
    std::vector<std::string> recruit(uint16_t request, const std::string& message);
    std::vector<std::string> offers() const;
    std::vector<std::string> draw(int kind);
    std::vector<std::string> read(const std::string& message);
    std::vector<std::string> teach(const std::string& message);
    std::vector<std::string> promote(uint32_t id);
    std::vector<std::string> drawTalent(int kind, uint32_t id);
    std::vector<std::string> raiseTalent(uint32_t id);

    size_t next = 0;  // newcomer
    int honorRecruits = 0;
    uint16_t drawn = 0;  // a talent that isn't kept yet
};
