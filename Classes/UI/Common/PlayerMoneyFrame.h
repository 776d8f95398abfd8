// The player's resources at a glance, two to a row.
#pragma once

#include "Classes/Data/RewardKinds.h"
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
    void fill(D_Canvas* half, Resource::Kind resource);  // shows a resource in one half of a row
    void _onMainClick(D_Control*);                       // hides `m_tip`

    D_ListBox* m_list = nullptr;
    // The layout's hint. Nothing shows it at present, since a tap on an icon opens a pop-up instead.
    D_Canvas* m_tip = nullptr;
};
