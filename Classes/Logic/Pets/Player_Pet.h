// The player's pet eggs: draws, the eggs that he keeps, the three nests; and what all his pets together do for
// the town.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/RequestLock.h"

struct T_PetAddLvl;

enum E_PetEggTypeID { PetEggFirst = 1, PetEggLast = 3 };

enum PetHatchSlotStatus { HatchEmpty = 0, HatchBreeding = 1, HatchWaiting = 2, HatchReady = 3 };

// What a set of pets betters; Petadd.xml says by how much.
enum E_PetAddInfo_ID {
    PetsUncharted = 998,
    PetsDungeonAttempts = 999,
    PetsHatchTime = 1000,
    PetsDungeonExp = 1001,
    PetsBattleExp = 1002,
    PetsBuildTime = 1003,
    PetsBuildPrice = 1004,
    PetsPlunder = 1006,
    PetsRecovery = 1008,
    PetsSandTable = 1009,
    PetsFragments = 1010,
};

class Player_Pet {
public:
    static Player_Pet* Instance();

    void Clear();
    void Update(float seconds);
    void RefreshDailyData();

    // --- Draws and eggs. Types are 1, 2 and 3.
    // Asks for them if they aren't there yet.
    const MSG_RESP_PET_GASHAPON_AND_EGG_INFO& GetPetGashaponInfo();
    bool hasEggInfo() const { return m_eggs.userId != 0; }
    int GetPetEggNum(int type) const;
    int GetPetEggNum() const;  // of all types
    static int GetPetEggMaxNum(int type);
    int GetPetEggRemainNum(int type) const;
    int GetPetEggMinRemainNum() const;
    static std::string GetPetEggResourse(int type);

    // --- Nests
    const MSG_RESP_PET_EGG_HATCH_INFO& GetHatchInfo() const { return m_nests; }
    bool isHatchInfoLoaded() const { return m_nestsLoaded; }
    bool isHatchInfoValid() const { return m_nestsLoaded && !m_nests.result; }
    void askForHatchInfo();
    PetHatchSlotStatus GetHatchSlotStatus(int slot) const;
    int GetHatchingType() const;  // 0: nothing is being bred
    int GetHatchTime() const;     // seconds left for it
    int GetEggHatchTime(int type) const;
    static int GetEggPets(int type);
    static int GetEggHelps(int type);        // that it can take
    static int GetHatchGemNum(int seconds);  // sparks that save the time
    void MyRequestPetEggHatch(int type) const;
    bool MyRequestPetOpenEgg(int slot, int type, bool paid) const;
    void MyRequestPetEggPublishSpeedHelp();
    void markHelpAsked() { m_nests.helpAsked = 1; }
    bool isWantedForHelp = false;  // somebody in the club has asked, and the player hasn't seen to it

    // --- What the pets do together. Null: nothing, since one of them is missing.
    const T_PetAddLvl* GetCurPetAddLvl(int kind) const;
    int percent(E_PetAddInfo_ID kind) const;  // 0 without it
    int extra(E_PetAddInfo_ID kind) const;    // where it is a number

    void Server_RespPetGashaponInfo(const MSG_RESP_PET_GASHAPON_AND_EGG_INFO& message);
    void Server_RespUpdatePetEggInfo(const MSG_RESP_UPDATE_PETEGGINFO& message);
    void Server_RespPetEggHatchInfo(const MSG_RESP_PET_EGG_HATCH_INFO& message);

private:
    Player_Pet() { Clear(); }

    MSG_RESP_PET_GASHAPON_AND_EGG_INFO m_eggs;
    MSG_RESP_PET_EGG_HATCH_INFO m_nests;
    bool m_nestsLoaded = false;
    float m_hatchTime = 0, m_askAgain = 0;
    RequestLock m_eggsAsked, m_nestsAsked;
};
