#include "Classes/UI/Dungeons/StarGifts.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

// Shows a gift in a row of the pop-up.
void showGift(D_Canvas* row, const T_EctypeStarReward& gift, int index, StarGifts::Box box) {
    constexpr size_t cells = 3;
    // By `T_EctypeStarReward::Kind`.
    constexpr const char* pictures[] = {"ui/res/hero_clip.png", "ui/res/main/main_honor.png",
                                        "ui/res/cash_cangray.png"};
    row->Show("CanvasBkg", index % 2 == 0);
    row->SetPicture("BoxCanvas.ImgBox", StarGifts::picture(index, box));
    row->SetText("BoxCanvas.LabelNum", std::to_string(gift.stars));
    for (size_t i = 0; i < cells; ++i) {
        auto* cell = row->Find<D_Canvas>(formatText("RewardCanvas%d", int(i)));
        cell->setVisible(i < gift.items.size());
        if (i >= gift.items.size()) continue;
        cell->SetText("LabelNum", timesText(gift.items[i].count));
        const uint16_t kind = gift.items[i].id;
        if (kind < std::size(pictures))
            cell->SetPicture("ImgIcon", pictures[kind]);
        else
            cell->Find<D_Image>("ImgIcon")->ClearImage();
    }
}

}  // namespace

std::string StarGifts::picture(int index, Box box) {
    constexpr int pictures = 3;  // further gifts have the first picture
    return formatText(box == Open ? "ui/res/dunge/box%d_open.png" : "ui/res/domain/box%d.png",
                      index < pictures ? index + 1 : 1);
}

void StarGifts::attach(BaseFrame* window) {
    m_window = window->layout()->GetRoot();
    m_all.attach(window, "RewardPopCanvs", "CanvasShade.ShadeBg");
}

void StarGifts::showNext(const T_DungenGroup& valley) {
    const uint16_t id = valley.KindID;
    m_glow.stop();
    m_window->Find("CanvasSub.RewardCanvas")->setTag(id);
    m_window->Show("CanvasSub.RewardCanvas");
    m_window->SetText("CanvasSub.RewardCanvas.LabelNum",
                      std::to_string(playerDungeons->GetGroupDungensStar(id).won));
    const int last = int(valley.starRewards.size()) - 1;
    const int taken = playerDungeons->GetEctypeRewardIndex(id), due = playerDungeons->dueReward(id);
    const bool isDue = due != Dungeons::NoReward;
    auto* box = m_window->Find<D_Image>("CanvasSub.RewardCanvas.ImgBox");
    if (taken >= last)
        box->SetImage(picture(last, Open));
    else
        box->SetImage(picture(isDue ? due : taken + 1, Closed));
    box->SetGray(!isDue);
    if (isDue) m_glow.play(Glow, box);
}

void StarGifts::showAll(const T_DungenGroup& valley) {
    if (m_all.isShown() || valley.starRewards.empty()) return;
    auto* shade = m_window->Find<D_Canvas>("CanvasShade");  // covers the whole screen
    const Size screen = Director::winSize(), window = m_window->getContentSize();
    shade->setContentSize(screen);
    shade->setPosition((window.width - screen.width) / 2, (window.height - screen.height) / 2);
    shade->Find("ShadeBg")->setContentSize(screen);
    m_all.show();
    auto* list = m_all.canvas()->Find<D_ListBox>("ListBoxReward");
    list->Build(int(valley.starRewards.size()));
    const int taken = playerDungeons->GetEctypeRewardIndex(valley.KindID);
    for (int i = 0; i < list->Count(); ++i)
        showGift(list->Data(i)->Find<D_Canvas>("CanvasItem"), valley.starRewards[size_t(i)], i,
                 i <= taken ? Open : Closed);
}
