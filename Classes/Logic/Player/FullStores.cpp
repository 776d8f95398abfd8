#include "Classes/Logic/Player/FullStores.h"

#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

void sayResFull(int kind) {
    constexpr uint32_t textCellarFull = 990740, textCisternFull = 990741;
    switch (kind) {
        case Resource::Coins: return say(textCellarFull);
        case Resource::Dew: return say(textCisternFull);
        default: return say(Texts::StoresFull);
    }
}

void warnIfStoresFull() {
    constexpr uint32_t textLittleRoom = 991520;
    const Player& player = *GetMainPlayer();
    if (player.GetMoney() > player.GetMaxMoney() / 2) say(textLittleRoom);
}
