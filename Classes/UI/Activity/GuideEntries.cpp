#include "Classes/UI/Activity/GuideEntries.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/HomeTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {

enum : uint32_t { TextTries = 34170, TextAwards = 34647, TextGo = 37217, TextNoticeBoard = 8100004 };

void showAwards(D_Canvas* item, const T_GuideHelpInfo& entry, BaseFrame* screen) {
    constexpr size_t pictures = 3;
    constexpr float gap = 10;
    auto* canvas = item->Find<D_Canvas>("AwardCanvs");
    canvas->setVisible(!entry.Awards.empty());
    item->Find("IconCanvs.ExImg")->setVisible(!entry.Awards.empty());
    auto* label = canvas->Find<D_Label>("Label");
    label->SetTextId(TextAwards);
    D_Control* before = label;
    for (size_t i = 0; i < pictures; ++i) {
        auto* award = canvas->Find<D_Image>("Award" + std::to_string(i + 1));
        award->setVisible(i < entry.Awards.size());
        if (i >= entry.Awards.size()) continue;
        award->SetImage(ImgFile, entry.Awards[i]);
        placeBehind(std::exchange(before, award), award, gap);
        if (i >= entry.Award.size()) continue;
        // `Awards` has the pictures, `Award` the resources that a tap on them explains.
        onTap(
            award, screen,
            [screen, resource = entry.Award[i]] {
                screen->SetPopFrame(ResTipInfoPopFrame::Instance());
                ResTipInfoPopFrame::Instance()->Show(resource);
            },
            Silent);
    }
}

}  // namespace

std::map<int, int> triesLeft(const MSG_RESP_PLAYERBATTLENUMINFO& m) {
    constexpr int weeklyTries = 8;
    const auto left = [](int most, int used) { return std::max(most - used, 0); };
    return {{Texts::FogRoad, m.dungeons},
            {Texts::Races, m.races},
            {Texts::NightOnHedge, m.defence},
            {Texts::HeroBattles, m.heroBattles},
            {Texts::BestOfThree, left(arenaTables().best3Limits().BattleNumberMax, m.bestOfThree)},
            {Texts::TeamDungeon, left(weeklyTries, m.teamDungeons)},
            {Texts::TeamDefence, left(weeklyTries, m.teamDefence)}};
}

bool showGuideEntry(D_Canvas* item, const T_GuideHelpInfo& entry, BaseFrame* screen,
                    std::function<void()> go) {
    // This entry's name is also the title of its page, so another name is shown.
    const bool isBoard = entry.CommentID == Texts::ThingsToDo;
    item->SetText("LabelName", isBoard ? uint32_t(TextNoticeBoard) : uint32_t(entry.CommentID));
    item->Find<D_Image>("IconCanvs.Img")->SetImage(ImgFile, entry.ImageIcon);
    showAwards(item, entry, screen);
    // Without awards below it, the name is in the middle of its row.
    constexpr float top = 8;
    D_Control* name = item->Find("LabelName");
    const float above = float(item->Height() - name->Height());
    name->setPositionY(entry.Awards.empty() ? above / 2 : above - uiScaled(top));

    const bool tooWeak = entry.Ability > 0 && int(ownBattlePower()) < entry.Ability;
    item->Show("PowerCanvas", tooWeak);
    item->SetText("PowerCanvas.Num", std::to_string(entry.Ability));
    item->Show("NumCanvas", false);
    item->SetText("NumCanvas.Label", TextTries);

    auto* button = item->Find<D_Canvas>("GoBtn");
    const bool leadsSomewhere = entry.State == 1;
    button->setVisible(leadsSomewhere);
    button->SetText("Label", TextGo);
    onTap(button, screen, std::move(go));
    return !tooWeak;
}

void GuideTip::hide() {
    m_bubble->stopActions();
    m_bubble->setVisible(false);
}

void GuideTip::toggle(D_Control* picture, uint32_t text) {
    const bool again = m_bubble->isVisible() && m_text == text;
    hide();
    if (again) return;
    m_text = text;
    m_bubble->SetText("Label", text);
    m_bubble->setVisible(true);
    // The bubble is higher than the picture. A third of the difference reaches below the picture.
    Point place = picture->toWorld({0, 0});
    place.y -= (m_bubble->Height() - picture->Height()) / 3;
    m_bubble->setPositionY(positionAt(m_bubble, place).y);
    playBounce(m_bubble);
}
