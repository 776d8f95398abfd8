// The heroes whom the player prefers: up to fifteen, offered first wherever heroes are chosen.
#pragma once

#include <array>

#include "Classes/UI/Base/FormBase.h"

class D_ListBox;

class HeroFrame_Preference : public FormBase {
public:
    HeroFrame_Preference() : FormBase("HeroPreference.xml") {}
    static HeroFrame_Preference* Instance() { return single<HeroFrame_Preference>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _doClose() override;

private:
    void _refreshSelected();
    void _backClick(D_Control*);
    void _listBoxClickEvt(D_Control* cell);
    void _selectedItemClickEvt(D_Control* cell);

    std::array<D_Canvas*, 15> m_selected{};
    D_ListBox* m_heroes = nullptr;
};
