/*
 * Lists soul arms two to a row, where the player can open one, collect it or read its story.
 * Opening the window, ticking the box and `Refresh` lead to `_InitListBox`, which chooses and
 * orders `m_kinds` and lets `_AddItem` fill the cells. A request to collect takes `m_lock`, which
 * holds back `Refresh` and the opening of soul arms until it is released. `_doClose` keeps the
 * place in view as an id in `m_scrollTo`, from which the next filling finds the row.
 */
#include "Classes/UI/SoulArms/SoulArmsHallFrame.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int InARow = 2;
enum : uint32_t { TextTitle = 117708, TextOwnedOnly = 117744, TextNotYet = 117753 };

Player_SoulArms& rules() { return *Player_SoulArms::Instance(); }

// Sorts soul arms by status: first those that can be taken, then owned and worn ones. Locked ones are last,
// although their status is the lowest.
bool SortHallItem(const SoulArmsBaseInfo* a, const SoulArmsBaseInfo* b) {
    // `false` sorts before `true`, so the first field sends locked kinds to the end. Kinds of
    // equal status follow `Order`.
    const auto place = [](const SoulArmsBaseInfo& kind) {
        const E_SoulArmsStatus status = rules().GetSoulArmsStatus(kind);
        return std::tuple(status == SoulArmsLocked, status, kind.Order);
    };
    return place(*a) < place(*b);
}

}  // namespace

void SoulArmsHallFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "CanvasMain.SoulArmsListBox");
    onClick("CanvasMain.TickCanvs.BkgImg", [this] {
        m_ownedOnly = !m_ownedOnly;
        show("CanvasMain.TickCanvs.TickImg", m_ownedOnly);
        _InitListBox();
    });
    show("CanvasMain.TickCanvs.TickImg", false);
    m_storyPop.attach(this, "HallInfoCanvs", "ShadeBg");
    m_story.attach(get<D_Canvas>("HallInfoCanvs.CanvasMain"),
                   {.label = "TipLabel", .text = "ScrollTipLabel"});
}

void SoulArmsHallFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.TickCanvs.TipLabel", TextOwnedOnly);
}

void SoulArmsHallFrame::_initData() {
    FormBase::_initData();
    m_storyPop.hide();
    // A request still open from an earlier showing would otherwise go on blocking taps and
    // `Refresh`.
    m_lock.release();
    _InitListBox();
}

void SoulArmsHallFrame::Refresh() {
    if (IsShow() && !m_lock.isTaken()) _InitListBox();
}

void SoulArmsHallFrame::_doClose() {
    // The list will open again at the first row that is in view now.
    if (m_list->Count()) {
        const float width = m_list->Data(0)->getContentSize().width;
        // Rows lie side by side: at offset -650 with rows 300 wide, 650 / 300 gives row 2, whose
        // first kind is `m_kinds[4]`. The cap keeps the row inside the list.
        const int row = std::min(int(std::abs(m_list->GetViewOffset().x) / width), m_list->Count() - 1);
        m_scrollTo = m_kinds[size_t(row * InARow)]->ID;
    }
    FormBase::_doClose();
}

void SoulArmsHallFrame::_InitListBox() {
    m_kinds.clear();
    if (m_ownedOnly) {
        m_kinds = rules().owned();
    } else {
        for (auto [id, kind] : rules().kinds()) m_kinds.push_back(kind);
        std::stable_sort(m_kinds.begin(), m_kinds.end(), SortHallItem);
    }
    // Rounds up: 5 kinds need (5 + 1) / 2 = 3 rows. The loop below visits all 6 cells, so that the
    // spare one is hidden.
    m_list->Build((int(m_kinds.size()) + InARow - 1) / InARow);
    int firstRow = 0;
    for (int i = 0; i < m_list->Count() * InARow; ++i) {
        const int row = i / InARow;
        auto* cell = m_list->Data(row)->Find<D_Canvas>(formatText("ItemCanvas.CanvasInfo%d", i % InARow));
        cell->setVisible(size_t(i) < m_kinds.size());
        if (size_t(i) >= m_kinds.size()) continue;
        _AddItem(cell, *m_kinds[size_t(i)]);
        if (m_kinds[size_t(i)]->ID == m_scrollTo) firstRow = row;
    }
    // `firstRow` also stays 0 if the list doesn't contain `m_scrollTo`, for example because the
    // tick has left it out.
    if (firstRow) scrollTo(m_list, firstRow);
}

void SoulArmsHallFrame::_AddItem(D_Canvas* cell, const SoulArmsBaseInfo& kind) {
    const SoulArmsInfoNode* own = ownSoulArms(kind.ID);
    const E_SoulArmsStatus status = rules().GetSoulArmsStatus(kind);
    cell->setTag(kind.ID);
    showSoulArms(cell, kind, !own);
    cell->SetText("TitleLabel", uint32_t(kind.NameId));
    cell->SetText("LvlLabel", own ? formatText("%d/%d", int(own->level), int(kind.AdvanceLV)) : "");
    cell->Show("CanvasConfirm", !own);
    // Gray marks a locked kind, but its button still takes taps, so that `btnGetSoulArmsClick` can
    // tell the player why he can't have it.
    cell->Find<D_Image>("CanvasConfirm.ImgBkg")->SetGray(status == SoulArmsLocked);
    cell->SetText("CanvasConfirm.Label", Texts::Collect);
    cell->SetZoomEnable(own);
    ShowHeroGray(cell->Find<D_Canvas>("HeroCanvs"), kind);
    for (D_Control* control :
         {static_cast<D_Control*>(cell), cell->Find("InfoImg"), cell->Find("CanvasConfirm")})
        control->RemoveAllEvent();
    // `kind` refers to the entry that the pointer in `m_kinds` leads to, not to an element of the
    // vector, so the handler outlasts a refill of `m_kinds`. Ownership is looked up at the tap.
    onTap(cell, this, [this, &kind] {
        if (!m_lock.isTaken() && ownSoulArms(kind.ID)) SoulArmsInfoFrame::Instance()->ShowSoulArmsInfo(&kind);
    });
    onTap(cell->Find("InfoImg"), this, [this, &kind] { explain(kind); });
    onTap(cell->Find("CanvasConfirm"), this, [this, cell, id = kind.ID] { btnGetSoulArmsClick(cell, id); });
    cell->Find("CanvasConfirm")->SetTouchEnable(!own);
}

void SoulArmsHallFrame::btnGetSoulArmsClick(D_Canvas* cell, uint16_t id) {
    if (rules().GetSoulArmsStatus(*soulArmsKind(id)) == SoulArmsLocked) return say(TextNotYet);
    if (!m_lock.ask([id] { return RequestActivateSoulArms(id); })) return;
    // Stops a second tap while the answer is awaited. `_AddItem` sets touch and colour anew when
    // the list is next filled.
    cell->Find("CanvasConfirm")->SetTouchEnable(false);
    cell->Find<D_Image>("CanvasConfirm.ImgBkg")->SetGray(true);
}

void SoulArmsHallFrame::explain(const SoulArmsBaseInfo& kind) {
    D_Canvas* info = m_storyPop.canvas();
    info->SetText("TitleLabel", uint32_t(kind.NameId));
    info->SetPicture("CanvasMain.IconImg", kind.Image);
    m_story.SetText(GetTextInfo(uint32_t(kind.Storytext)));
    m_storyPop.show();
}
