// Who is taken along against a boss: up to six heroes, whom this device remembers.
#pragma once

#include <functional>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class BossHeroSetting : public FormBase {
public:
    BossHeroSetting() : FormBase("BossHeroSetting.xml") {}
    static BossHeroSetting* Instance() { return single<BossHeroSetting>(); }

    // The choice of LocalGuildBoss, or that of LocalWorldBoss; the caller comes back afterwards. Whoever wanted
    // to fight does so with those whom he chooses.
    void Show(E_UserLocalDataType choice, FormBase* caller, std::function<void()> fight = {});
    void UpdateData();
    void BackFrame() { closeToCaller(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control*) override { leave(); }

private:
    using FormBase::Show;
    void leave();
    void showTeam();

    HeroPicker m_picker;
    E_UserLocalDataType m_choice = LocalGuildBoss;
    std::function<void()> m_fight;
};
