// What the games share that are played right on the events' page. Each stands in a file of its own.
#pragma once

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Activity/Activities.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Activity/ActivityPanels.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"

std::unique_ptr<ActivityPanel> makeSavingBankPanel();
std::unique_ptr<ActivityPanel> makeFreeLotteryPanel();
void InstallSavingBank();
void InstallFreeLottery();

inline ActivityExFrame& page() { return *ActivityExFrame::Instance(); }

// Title and text of a record that has them; what a turn costs, if it costs coins.
template <class Info>
std::optional<ActivityPanel::Caption> captionOf(int mark) {
    const auto info = activities->get<Info>(mark);
    if (!info) return {};
    ActivityPanel::Caption caption{text(info->title), text(info->about)};
    if constexpr (requires { info->price; })
        if constexpr (std::is_integral_v<decltype(info->price)>) caption.price = info->price;
    return caption;
}

// "Reward_1", "Reward_2", …
inline void showList(D_Canvas* cells, std::span<const AC_Reward_Info> rewards) {
    showRewards(cells, goodsOf(rewards), &page());
}

// A game with a second page.
class TwoPages : public ActivityPanel {
public:
    void attach(ActivityExFrame& screen, D_Canvas* canvas) override {
        ActivityPanel::attach(screen, canvas);
        m_list = canvas->Find<D_ListBox>("ListCanvas.ListBox");
        onTap(canvas->Find("MainCanvas.BtnMore"), &screen, [this] { turn(true); });
    }
    void back() override { turn(false); }

protected:
    virtual void fill(int mark) = 0;  // the second page, whenever it opens
    virtual uint32_t title() const = 0;
    void begin() { turn(false); }
    void turn(bool second) {
        const int mark = activities->selectedMark;
        m_canvas->Show("MainCanvas", !second);
        m_canvas->Show("ListCanvas", second);
        page().showInfoButton(!second);
        page().showBack(second);
        const auto first = caption(mark);
        page().setTitle(second ? GetTextInfo(title()) : first ? first->title : "");
        if (second) fill(mark);
    }
    D_ListBox* m_list = nullptr;
};
