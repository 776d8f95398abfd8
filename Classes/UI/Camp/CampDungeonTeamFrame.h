// Three line-ups of up to ten heroes for the Folk paths, one of which is used.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class CampDungeonTeamFrame : public FormBase {
public:
    CampDungeonTeamFrame() : FormBase("CampDungeonTeam.xml") {}
    static CampDungeonTeamFrame* Instance() { return single<CampDungeonTeamFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _doClose() override;

private:
    void choose(int team);
    void keep();
    void showTeam();

    HeroPicker m_picker;
    int m_team = 0;
};
