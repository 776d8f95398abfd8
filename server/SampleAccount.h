// Tilda of Fogwick, as the servers know her.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "server/SampleTown.h"

class SampleAccount {
public:
    int64_t userId = 1001;
    std::string name = "Tilda";
    std::string accessKey = "tilda-of-fogwick";
    int32_t money = 180'000, crystal = 150'000;

    // Her base, in messages that the client takes in this order or another.
    SampleTown town;
    std::vector<std::string> buildings() const { return town.messages(userId); }
    std::vector<std::string> soldiers() const;
    std::string soldierLevels() const;
    std::string heroes() const;
    std::string pets() const;
    std::string bag() const;
    std::string pedlars() const;
    std::string roleInfo(bool mayResume) const;

    // The answers to a mill or press that is emptied; none for other buildings.
    std::vector<std::string> gather(int32_t building);
    // What a pedlar has made, once or twice. He takes his tent down then.
    std::vector<std::string> takeFromPedlar(const std::string& request);
};
