// Lists what an event game or a recruiting offer can bring. When the list closes, its caller opens again.
#pragma once

#include <span>
#include <vector>

#include "Classes/Net/ActivityRecords.h"
#include "Classes/UI/Base/FormBase.h"

class D_ListBox;

// Shows rewards in a list whose rows have the cells "CanvasItem_1" to "CanvasItem_" + `inRow`. Rare rewards
// have another background. A tap on a cell explains its reward, and attaches the explanation to `screen`.
void showPool(D_ListBox* list, size_t inRow, std::span<const AC_Reward_Info> rewards, BaseFrame* screen);

enum E_SmashEggRewardFrame { PoolOfPrizes = 0, PoolOfGoods = 1 };

class SmashEggRewardFrame : public FormBase {
public:
    SmashEggRewardFrame() : FormBase("SmashEggReward.xml") {}
    static SmashEggRewardFrame* Instance() { return single<SmashEggRewardFrame>(); }

    // `kind` chooses the title and the hint.
    void Show(std::span<const AC_Reward_Info> rewards, BaseFrame* caller,
              E_SmashEggRewardFrame kind = PoolOfPrizes);

protected:
    void _initUI() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;

    std::vector<AC_Reward_Info> m_rewards;
    E_SmashEggRewardFrame m_kind = PoolOfPrizes;
    D_ListBox* m_list = nullptr;
};
