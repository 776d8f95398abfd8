// The player's resources at a glance, two to a row.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class D_ListBox;

class PlayerMoneyFrame : public FormBase {
public:
    PlayerMoneyFrame() : FormBase("PlayerMoney.xml") {}
    static PlayerMoneyFrame* Instance() { return single<PlayerMoneyFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void fill(D_Canvas* side, int resource);  // `side`: half of a row; `resource`: a `Resource::Kind`
    void _onMainClick(D_Control*);

    D_ListBox* m_list = nullptr;
    D_Canvas* m_tip = nullptr;  // stays hidden
};
