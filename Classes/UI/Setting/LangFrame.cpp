#include "Classes/UI/Setting/LangFrame.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {
// The names of the languages by their ids, which begin with 1 (Languages.h). Without a name, a row keeps the
// layout's text.
constexpr int Languages = 18;
constexpr const char* names[Languages] = {"CN", "EN", "FR",    "DE", "RU", "JP", "TW", "ES",
                                          "TH", "KR", nullptr, "TR", "IT", "PT", "AR"};
}  // namespace

void LangFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_list, "LangListBox");
    onClick("CloseCanvs", &LangFrame::_closeClick, Silent);
    for (int i = 1; i <= Languages; ++i) {
        D_Canvas* item = m_list->Append(true);
        if (!item) return;
        auto* row = item->Find<D_Canvas>("ItemCanvs");
        row->setTag(i);
        if (names[i - 1]) row->SetText("LangLabel", names[i - 1]);
        onClick(row, &LangFrame::_listBoxClickEvt, Silent);
    }
    m_list->AdjustViewAtIndex(0);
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
