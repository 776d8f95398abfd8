// Shared by the panels on the page of events. The savings bank and the free lottery have files of their own.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <type_traits>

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

// Reads title and text from a game's record, and the price of a turn if the record has one.
template <class Info>
std::optional<ActivityPanel::Caption> captionOf(int mark) {
    const auto info = activities->get<Info>(mark);
    if (!info) return {};
    ActivityPanel::Caption caption{text(info->title), text(info->about)};
    if constexpr (requires { info->price; }) {
        // Leaves out the savings bank's price, which isn't an integer, since it is in real money.
        if constexpr (std::is_integral_v<decltype(info->price)>) caption.price = info->price;
    }
    return caption;
}

// Shows rewards in the cells "Reward_1", "Reward_2", …
inline void showList(D_Canvas* cells, std::span<const AC_Reward_Info> rewards) {
    showRewards(cells, goodsOf(rewards), &page());
}

// A game with a second page.
class TwoPages : public ActivityPanel {
public:
    void attach(ActivityExFrame& screen, D_Canvas* canvas) override {
        ActivityPanel::attach(screen, canvas);
        m_list = canvas->Find<D_ListBox>("ListCanvas.ListBox");
        onTap(canvas->Find("MainCanvas.BtnMore"), &screen, [this] { turnTo(SecondPage); });
    }
    void back() override { turnTo(FirstPage); }

protected:
    enum Page { FirstPage, SecondPage };
    virtual void fill(int mark) = 0;     // fills the second page, each time it opens
    virtual uint32_t title() const = 0;  // text id of the second page's title
    void turnTo(Page wanted) {
        const int mark = activities->selectedMark;
        const bool isSecond = wanted == SecondPage;
        m_canvas->Show("MainCanvas", !isSecond);
        m_canvas->Show("ListCanvas", isSecond);
        page().showInfoButton(!isSecond);
        page().showBack(isSecond);
        if (isSecond) {
            page().setTitle(GetTextInfo(title()));
            fill(mark);
        } else {
            const auto game = caption(mark);
            page().setTitle(game ? game->title : "");
        }
    }
    D_ListBox* m_list = nullptr;  // on the second page
};
