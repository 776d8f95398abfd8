// The player's pet eggs: draws, stored eggs and the three nests; and the bonuses that his pets give him
// together.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/RequestLock.h"

struct T_PetAddLvl;

enum E_PetEggTypeID { PetEggFirst = 1, PetEggLast = 3 };
constexpr bool isPetEgg(int type) { return type >= PetEggFirst && type <= PetEggLast; }

// `HatchWaiting`: the eggs in the nests before this one have to hatch first.
enum PetHatchSlotStatus { HatchEmpty = 0, HatchBreeding = 1, HatchWaiting = 2, HatchReady = 3 };

// What a complete set of pets improves; Petadd.xml contains the amounts.
enum E_PetAddInfo_ID {
    PetsUncharted = 998,        // percent more score in the uncharted lands
    PetsDungeonAttempts = 999,  // so many more attempts at dungeons
    PetsHatchTime = 1000,       // percent less time until eggs hatch
    PetsDungeonExp = 1001,      // percent more experience for heroes on the Fog Road
    PetsBattleExp = 1002,       // percent more experience for heroes in defences
    PetsBuildTime = 1003,       // percent less time for upgrading buildings
    PetsBuildPrice = 1004,      // percent lower prices for upgrading buildings
    PetsPlunder = 1006,         // percent more loot in raids
    PetsRecovery = 1008,        // percent less time until dead heroes are well again
    PetsSandTable = 1009,       // further red ink when the player finds some
    PetsFragments = 1010,       // further keepsakes for a stage of the Fog Road
};

class Player_Pet {
public:
    static Player_Pet* Instance();

    void Clear();
    void Update(float seconds);
    void RefreshDailyData();

    // --- Draws, and eggs that aren't in a nest, by type: see `E_PetEggTypeID`
    // Requests the data if the client doesn't have them yet.
    const MSG_RESP_PET_GASHAPON_AND_EGG_INFO& GetPetGashaponInfo();
    bool hasEggInfo() const { return m_eggs.userId != 0; }
    int GetPetEggNum(int type) const;
    int GetPetEggNum() const;  // of all types
    static int GetPetEggMaxNum(int type);
    int GetPetEggRemainNum(int type) const;          // how many more eggs of this type the player can hold
    int GetPetEggMinRemainNum() const;               // the smallest `GetPetEggRemainNum` of all types
    static std::string GetPetEggResourse(int type);  // the file with its picture

    // --- Nests, by slot: 0 to 2
    const MSG_RESP_PET_EGG_HATCH_INFO& GetHatchInfo() const { return m_nests; }
    bool isHatchInfoLoaded() const { return m_nestsLoaded; }  // the server has answered, maybe with a refusal
    bool isHatchInfoValid() const { return m_nestsLoaded && !m_nests.result; }
    void askForHatchInfo();
    PetHatchSlotStatus GetHatchSlotStatus(int slot) const;
    int GetHatchingType() const;             // type of the egg that hatches now; 0: none
    int GetHatchTime() const;                // seconds until it has hatched
    int GetEggHatchTime(int type) const;     // seconds that an egg takes, with the bonus of the player's pets
    static int GetEggPets(int type);         // how many pets are in an egg
    static int GetEggHelps(int type);        // how many guild members can help with an egg
    static int GetHatchGemNum(int seconds);  // price in sparks to skip this time
    // These requests are only sent if `isHatchInfoValid`.
    void MyRequestPetEggHatch(int type) const;  // puts an egg into a nest
    // `type` only counts for an egg that isn't in a nest. `paid`: the player pays for the rest of the time.
    // Returns false if nothing was sent.
    bool MyRequestPetOpenEgg(int slot, int type, bool paid) const;
    bool openHatchedEgg(int slot) const { return MyRequestPetOpenEgg(slot, 0, false); }
    void MyRequestPetEggPublishSpeedHelp();  // asks the guild for help with the egg that hatches now
    void markHelpAsked() { m_nests.helpAsked = 1; }
    bool isWantedForHelp = false;  // the town shows the icon for helping guild members

    // --- Bonuses of sets of pets. Null if a pet of the set is missing.
    const T_PetAddLvl* GetCurPetAddLvl(int kind) const;  // `kind`: an `E_PetAddInfo_ID`
    int percent(E_PetAddInfo_ID kind) const;             // 0 without the whole set
    float factor(E_PetAddInfo_ID kind) const;            // for times and prices, which pets reduce
    int extra(E_PetAddInfo_ID kind) const;               // for bonuses that aren't percentages

    void Server_RespPetGashaponInfo(const MSG_RESP_PET_GASHAPON_AND_EGG_INFO& message);
    void Server_RespUpdatePetEggInfo(const MSG_RESP_UPDATE_PETEGGINFO& message);
    void Server_RespPetEggHatchInfo(const MSG_RESP_PET_EGG_HATCH_INFO& message);

private:
    Player_Pet() { Clear(); }

    MSG_RESP_PET_GASHAPON_AND_EGG_INFO m_eggs;
    MSG_RESP_PET_EGG_HATCH_INFO m_nests;
    bool m_nestsLoaded = false;
    float m_hatchTime = 0;  // seconds until the egg has hatched
    // Seconds until the nests are requested again after a refusal; 0: no request is planned.
    float m_askAgain = 0;
    RequestLock m_eggsAsked, m_nestsAsked;
};
