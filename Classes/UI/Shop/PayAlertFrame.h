// The one confirmation through which every screen spends, as its callers see it. Not built yet.
#pragma once

#include <vector>

class BaseFrame;

// What is paid with.
enum E_PayInfoType {
    PayMoney = 1,
    PayCrystal = 2,
    PayCredits = 3,
    PayNothing = 4,
    PayHeroChips = 5,
    PayGuildWealth = 7,
    PayGuildPoints = 8,
    PayItem = 9,
};

class PayAlertFrame {
public:
    static PayAlertFrame* Instance();

    // Prices the action and runs it at once when nothing is owed, else asks first. The calling frame, which may be
    // null, is refreshed afterwards; mutex closes the other shown modal frames.
    void DoPay(E_PayInfoType kind, int amount, int action, const std::vector<int>& arguments,
               BaseFrame* caller = nullptr, bool mutex = true);
    void Close() {}
    bool IsShow() const { return false; }
};
