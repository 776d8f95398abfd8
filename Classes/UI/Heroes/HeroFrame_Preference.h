// Here the player chooses up to fifteen preferred heroes, who are saved when the window closes. Lists of
// heroes can be limited to them.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroPicker.h"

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
    HeroPicker m_picker;
};
