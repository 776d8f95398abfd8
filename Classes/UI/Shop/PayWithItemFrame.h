// Pays for something with items in place of money, as its callers see it. Not built yet.
#pragma once

#include <vector>

class BaseFrame;

enum E_PayWithItemType {
    PayWithItemBuild = 0,  // item, how many, building, column, row
};

class PayWithItemFrame {
public:
    static PayWithItemFrame* Instance();
    void DoPay(E_PayWithItemType kind, const std::vector<int64_t>& arguments, BaseFrame* caller = nullptr);
};
