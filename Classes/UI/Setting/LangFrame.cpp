#include "Classes/UI/Setting/LangFrame.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {
// The list has a row for each number of a language, from 1 (Languages.h). Without a name here, a row keeps the
// layout's text.
constexpr int Rows = 18;
constexpr const char* names[Rows] = {"CN", "EN", "FR",    "DE", "RU", "JP", "TW", "ES",
                                     "TH", "KR", nullptr, "TR", "IT", "PT", "AR"};
}  // namespace

void LangFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_list, "LangListBox");
    onClick("CloseCanvs", &LangFrame::_closeClick, Silent);
    for (int i = 0; i < Rows; ++i) {
        auto* row = m_list->Append()->Find<D_Canvas>("ItemCanvs");
        row->setTag(i + 1);
        if (names[i]) row->SetText("LangLabel", names[i]);
        onClick(row, &LangFrame::_listBoxClickEvt, Silent);
    }
}

void LangFrame::_initData() {
    for (D_Canvas* item : m_list->GetItems()) {
        auto* row = item->Find<D_Canvas>("ItemCanvs");
        const bool current = row->getTag() == g_Lang;
        row->SetBackground(ImgFile, current ? "ui/res/button/btn_gray.png" : "ui/res/button/btn_green.png");
        row->SetTouchEnable(!current);
    }
}

void LangFrame::_listBoxClickEvt(D_Control* row) {
    GameLogic::Instance()->LangChange(row->getTag());
    _initData();
}
