#include "Classes/UI/Nobility/NobilityUpLevelFrame.h"

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Platform/base/Screens.h"

NobilityUpLevelFrame::NobilityUpLevelFrame() : BaseFrame("NobilityUpLevel.xml") {
    m_bCenter = true;
    m_bShade = true;
}

void NobilityUpLevelFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("ImgBkg", [this] { Close(); });
}

void NobilityUpLevelFrame::ShowFor(const ScreenTarget& target) {
    m_kind = Kind(target.tab);
    m_id = target.id;
    Show();
}

void NobilityUpLevelFrame::_initData() {
    constexpr int RankRises = 50, TaskRises = 51;
    show("ImgIconNum", m_kind == Rank);
    if (m_kind == Rank) {
        const T_NobilityInfo* rank = itemTables().GetNobilityInfo(m_id);
        if (!rank) return;
        setPicture("ImgIcon", rank->Icon);
        setPicture("ImgIconNum", rank->Icon1);
        setText("LabelName", uint32_t(rank->RankId));
    } else if (const ExtendTaskInfo* task = taskTables().GetTaskInfo(uint16_t(m_id))) {
        setPicture("ImgIcon", task->ImageIcon);
        setText("LabelName", uint32_t(task->NameID));
    }
    m_effect.play(m_kind == Rank ? RankRises : TaskRises, get("ImgIcon"));
}
