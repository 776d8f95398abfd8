// Here the player chooses up to six heroes for fights against a boss. The choice is stored on the device.
#pragma once

#include <functional>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class BossHeroSetting : public FormBase {
public:
    BossHeroSetting() : FormBase("BossHeroSetting.xml") {}
    static BossHeroSetting* Instance() { return single<BossHeroSetting>(); }

    // `choice`: the list in which the heroes are stored. `caller` is shown again afterwards. With `fight`,
    // the button that saves the heroes also starts a battle with them.
    void Show(E_UserLocalDataType choice, FormBase* caller, std::function<void()> fight = {});
    void UpdateData();  // saves the choice
    void BackFrame() { closeToCaller(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control*) override { leave(); }

private:
    using FormBase::Show;
    void leave();  // closes the window, but asks first if the choice isn't saved
    void showTeam();

    HeroPicker m_picker;
    E_UserLocalDataType m_choice = LocalGuildBoss;  // where the heroes are stored; see `Show`
    std::function<void()> m_fight;  // starts a battle: see `Show`. Empty: the heroes are only saved
};
