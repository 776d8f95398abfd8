// The player's three groups of up to ten heroes for the Folk paths. The group that is shown here last is the
// one that fights.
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
    void choose(int group);  // shows a group, which fights from now on
    void storeGroup();       // stores the group in memory if it was changed
    void showGroup();        // shows how many heroes the group has, and their guardian

    HeroPicker m_picker;
    int m_group = 0;  // from 0
};
