// Explains the Folk paths (camp dungeon), and lists the daily rewards of every third floor.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/TabStrip.h"

class CampDungeonHelpFrame : public FormBase {
public:
    CampDungeonHelpFrame() : FormBase("CampDungeonHelp.xml") {}
    static CampDungeonHelpFrame* Instance() { return single<CampDungeonHelpFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void fillGifts();

    TabStrip m_tabs;
    PagedText m_text;
};
