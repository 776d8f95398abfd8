// A screen on which the player can choose the language. Nothing in the game opens it: the settings have a list
// of languages, too.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class D_ListBox;

class LangFrame : public BaseFrame {
public:
    LangFrame() : BaseFrame("lang.xml") {}
    static LangFrame* Instance() { return single<LangFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;

private:
    void _closeClick(D_Control*) { Close(); }
    void _listBoxClickEvt(D_Control* row);  // the row's tag is the language's number

    D_ListBox* m_list = nullptr;
};
