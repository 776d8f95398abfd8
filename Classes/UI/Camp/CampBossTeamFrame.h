// The player's group for the boss below the Folk Moot: up to six heroes, all of the race that is
// strong against him. It is stored on this device.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class CampBossTeamFrame : public FormBase {
public:
    CampBossTeamFrame() : FormBase("CampBossTeam.xml") {}
    static CampBossTeamFrame* Instance() { return single<CampBossTeamFrame>(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void showTeam();  // shows how many heroes the group has, and their guardian

    HeroPicker m_picker;
};
