#include "Classes/Logic/Pets/Player_Pet.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/PetTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"

namespace {

// For eggs of unknown types: seconds until an egg hatches, and the number of pets in it.
constexpr int OtherEggTime = 14'400, OtherEggPets = 3;

const PetHatching& rules() { return petTables().hatching(); }

// Returns the value for this type of egg; `ofOthers` if the type is unknown.
int valueOf(int type, const std::array<int32_t, 3>& byType, int ofOthers) {
    return isPetEgg(type) ? byType[size_t(type - PetEggFirst)] : ofOthers;
}

void refreshHouse() {
    if (GameLogic::Instance()->GetState() == StateMainCity)
        SceneManager::GetInstance()->GetSelfScene()->UpdatePetHouse();
}

}  // namespace

Player_Pet* Player_Pet::Instance() {
    static Player_Pet pets;
    return &pets;
}

void Player_Pet::Clear() {
    m_eggs = {};
    m_nests = {};
    m_nestsLoaded = false;
    isWantedForHelp = false;
    m_hatchTime = m_askAgain = 0;
    m_eggsAsked.release();
    m_nestsAsked.release();
}

void Player_Pet::Update(float seconds) {
    if (!m_nestsLoaded) return;
    m_hatchTime = std::max(m_hatchTime - seconds, 0.f);
    if (m_askAgain <= 0) return;
    m_askAgain -= seconds;
    if (m_askAgain <= 0) askForHatchInfo();
}

void Player_Pet::RefreshDailyData() {
    constexpr uint32_t day = 86'400;
    m_eggs.draws = rules().drawsADay();
    m_eggs.tasks = 0;
    m_eggs.credits = 0;
    m_eggs.resetTime = day;
    refreshHouse();
}

// --- Eggs

const MSG_RESP_PET_GASHAPON_AND_EGG_INFO& Player_Pet::GetPetGashaponInfo() {
    if (!hasEggInfo() && m_eggsAsked.take()) RequestPetGashaponInfo();
    return m_eggs;
}

int Player_Pet::GetPetEggNum(int type) const {
    if (m_eggs.userId != GetMainPlayer()->GetUserId()) return 0;  // the player's eggs haven't arrived yet
    for (const auto& egg : Message::entries(m_eggs.eggs, m_eggs.eggCount))
        if (egg.type == type) return egg.count;
    return 0;
}

int Player_Pet::GetPetEggNum() const {
    int sum = 0;
    for (int type = PetEggFirst; type <= PetEggLast; ++type) sum += GetPetEggNum(type);
    return sum;
}

int Player_Pet::GetPetEggMaxNum(int type) { return valueOf(type, rules().EggNum, 0); }
int Player_Pet::GetPetEggRemainNum(int type) const {
    return std::max(GetPetEggMaxNum(type) - GetPetEggNum(type), 0);
}
int Player_Pet::GetPetEggMinRemainNum() const {
    int least = INT_MAX;
    for (int type = PetEggFirst; type <= PetEggLast; ++type)
        least = std::min(least, GetPetEggRemainNum(type));
    return least;
}

std::string Player_Pet::GetPetEggResourse(int type) {
    constexpr const char* pictures[] = {"ui/res/Pet/b_egg0.png", "ui/res/Pet/b_egg1.png",
                                        "ui/res/Pet/b_egg2.png"};
    return isPetEgg(type) ? pictures[type - PetEggFirst] : "";
}

void Player_Pet::Server_RespPetGashaponInfo(const MSG_RESP_PET_GASHAPON_AND_EGG_INFO& message) {
    m_eggsAsked.release();
    m_eggs = message;
    m_eggs.eggCount = int16_t(Message::entries(m_eggs.eggs, m_eggs.eggCount).size());
    refreshHouse();
}

void Player_Pet::Server_RespUpdatePetEggInfo(const MSG_RESP_UPDATE_PETEGGINFO& message) {
    const auto egg = message.egg;
    bool known = false;
    for (int16_t i = 0; i < m_eggs.eggCount; ++i) {
        if (m_eggs.eggs[i].type != egg.type) continue;
        m_eggs.eggs[i] = egg;
        known = true;
    }
    if (!known && size_t(m_eggs.eggCount) < std::size(m_eggs.eggs)) m_eggs.eggs[m_eggs.eggCount++] = egg;
}

// --- Nests

void Player_Pet::askForHatchInfo() {
    m_askAgain = 0;
    if (m_nestsAsked.take()) RequestPetEggHatchInfo();
}

void Player_Pet::Server_RespPetEggHatchInfo(const MSG_RESP_PET_EGG_HATCH_INFO& message) {
    constexpr float askAgainAfter = 5;  // seconds
    const bool refused = message.result != 0;
    m_nestsAsked.release();
    m_nestsLoaded = true;
    m_nests = refused ? MSG_RESP_PET_EGG_HATCH_INFO{.result = message.result} : message;
    m_askAgain = refused ? askAgainAfter : 0;
    m_hatchTime = float(m_nests.seconds);
    refreshHouse();
}

PetHatchSlotStatus Player_Pet::GetHatchSlotStatus(int slot) const {
    const bool isNest = slot >= 0 && size_t(slot) < std::size(m_nests.slots);
    if (!isHatchInfoValid() || !isNest || !m_nests.slots[slot]) return HatchEmpty;
    if (slot < m_nests.hatching) return HatchReady;
    return slot == m_nests.hatching ? HatchBreeding : HatchWaiting;
}

int Player_Pet::GetHatchingType() const {
    return GetHatchSlotStatus(m_nests.hatching) == HatchBreeding ? m_nests.slots[m_nests.hatching] : 0;
}
int Player_Pet::GetHatchTime() const { return int(std::ceil(m_hatchTime)); }

int Player_Pet::GetEggHatchTime(int type) const {
    return int(float(valueOf(type, rules().IncTimes, OtherEggTime)) * factor(PetsHatchTime));
}
int Player_Pet::GetEggPets(int type) { return valueOf(type, rules().IncPets, OtherEggPets); }
int Player_Pet::GetEggHelps(int type) { return valueOf(type, rules().Helps, 0); }
int Player_Pet::GetHatchGemNum(int seconds) {
    const int perSpark = rules().GemEgg;
    return seconds > 0 && perSpark > 0 ? int(std::ceil(float(seconds) / float(perSpark))) : 0;
}

void Player_Pet::MyRequestPetEggHatch(int type) const {
    if (isHatchInfoValid() && isPetEgg(type)) RequestPetEggHatch(type);
}
bool Player_Pet::MyRequestPetOpenEgg(int slot, int type, bool paid) const {
    return isHatchInfoValid() && RequestPetOpenEgg(slot, type, paid);
}
void Player_Pet::MyRequestPetEggPublishSpeedHelp() {
    if (isHatchInfoValid()) RequestPetEggPublishSpeedHelp();
}

// --- Bonuses of sets of pets

const T_PetAddLvl* Player_Pet::GetCurPetAddLvl(int kind) const {
    return petTables().habitOf(uint16_t(kind), [](int32_t family) {
        const Hero* pet = GetMainPlayer()->GetPetDateByMarkId(family);
        return pet ? int(pet->GetLvl()) : 0;
    });
}

int Player_Pet::percent(E_PetAddInfo_ID kind) const {
    const T_PetAddLvl* row = GetCurPetAddLvl(kind);
    return row ? row->Number2 : 0;
}
float Player_Pet::factor(E_PetAddInfo_ID kind) const {
    const T_PetAddLvl* row = GetCurPetAddLvl(kind);
    return row ? row->factor() : 1;
}
int Player_Pet::extra(E_PetAddInfo_ID kind) const {
    const T_PetAddLvl* row = GetCurPetAddLvl(kind);
    return row ? row->Number3 : 0;
}
