#include "Classes/UI/Activity/ActivityPanels.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Activity/Activities.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Activity/ActivityPages.h"
#include "Classes/UI/Activity/BingoFrame.h"
#include "Classes/UI/Activity/LuckMallFrame.h"
#include "Classes/UI/Activity/SmashEggFrame.h"
#include "Classes/UI/Activity/TreasureFrame.h"
#include "Classes/UI/Activity/TruntableFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextSpinsLeft = 1903, TextEggsLeft = 1909, TextSquaresLeft = 1911 };

// --- Games with a screen of their own

class CardPanel : public ActivityPanel {
public:
    CardPanel(std::optional<Caption> (*caption)(int), ActivityGameFrame* (*screen)(), uint32_t turns)
        : m_caption(caption), m_screen(screen), m_turns(turns) {}

    std::optional<Caption> caption(int mark) const override { return m_caption(mark); }
    void setText() override { m_canvas->SetText("Btn.Label", Texts::LetsGo); }
    void show(int, const Caption& caption, bool) override {
        const bool showsTurns = m_turns && caption.price > 0;
        m_canvas->SetText("Content", caption.about);
        m_canvas->Show("Num", showsTurns);
        if (showsTurns)
            m_canvas->SetText("Num", formatText(GetTextInfo(m_turns), activities->coins() / caption.price));
    }
    void open(int mark) override {
        if (!m_caption(mark)) return;
        page().Close();
        m_screen()->Show(mark);
    }

private:
    std::optional<Caption> (*m_caption)(int mark);
    ActivityGameFrame* (*m_screen)();
    uint32_t m_turns;  // id of the text with the number of turns that the player can pay; 0: none
};

std::optional<ActivityPanel::Caption> captionOfTreasure(int mark) {
    if (!activities->get<MSG_RESP_AC_TAG_TREASURE_INFO>(mark)) return {};
    return captionOf<MSG_RESP_AC_TAG_TREASURE_TEXT>(mark);
}

template <class Screen>
ActivityGameFrame* screen() {
    return Screen::Instance();
}

// --- Errands: tasks with a hero's picture

class HeroPanel : public ActivityPanel {
    using Info = MSG_RESP_AC_TAG_HERO_INFO;

public:
    std::optional<Caption> caption(int mark) const override { return captionOf<Info>(mark); }
    void attach(ActivityExFrame& screen, D_Canvas* canvas) override {
        ActivityPanel::attach(screen, canvas);
        m_list = canvas->Find<D_ListBox>("ListBox");
    }
    void show(int mark, const Caption& caption, bool reset) override;
    static void gained(const MSG_RESP_AC_HERO_GAIN& m);

private:
    static int rowOf(const Info& info, int errand);  // -1: there is no such errand
    void take(int mark, int errand);
    D_ListBox* m_list = nullptr;
};

void HeroPanel::show(int mark, const Caption& caption, bool reset) {
    const auto info = activities->get<Info>(mark);
    const auto errands = Message::entries(info->errands, info->count);
    m_canvas->SetText("Content", caption.about);
    if (reset || m_list->Count() != int(errands.size())) m_list->Build(int(errands.size()));
    for (int i = 0; i < m_list->Count(); ++i) {
        const HeroErrand& errand = errands[size_t(i)];
        auto* row = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        const T_HeroInfo* hero = heroTables().GetHeroInfo(errand.hero);
        row->SetText("Name", hero ? GetTextInfo(uint32_t(hero->NameID)) : "");
        row->Show("ImgHero", hero);
        if (hero) row->SetPicture("ImgHero", hero->Icon_s);
        showList(row->Find<D_Canvas>("Rewards"), Message::entries(errand.rewards, errand.rewardCount));
        row->SetText("Num", formatText("%d/%d", std::min(errand.progress, errand.target), errand.target));
        row->Show("Btn", errand.reached);
        row->SetText("Btn.Label", errand.taken ? Texts::Taken : Texts::TakeIt);
        row->Find("Btn")->RemoveAllEvent();
        onTap(row->Find("Btn"), &page(), [this, mark, id = errand.id] { take(mark, id); });
        row->Enable("Btn", !errand.taken);
    }
}

int HeroPanel::rowOf(const Info& info, int errand) {
    const auto errands = Message::entries(info.errands, info.count);
    const auto found = std::ranges::find(errands, errand, &HeroErrand::id);
    return found == errands.end() ? -1 : int(found - errands.begin());
}

void HeroPanel::take(int mark, int errand) {
    const auto info = activities->get<Info>(mark);
    if (info && rowOf(*info, errand) >= 0 && playerMail->ChecktGoodsEmailCount())
        RequestAcHeroGain(uint8_t(mark), uint8_t(errand));
}

void HeroPanel::gained(const MSG_RESP_AC_HERO_GAIN& m) {
    using Reply = MSG_RESP_AC_HERO_GAIN;
    if (eventHasEnded(m.result)) return page().Close();
    if (m.result == Reply::MailFull) Mail::openFullMail();
    if (m.result != ActivityDone) return;
    page().SetHitFlag(ActivityEntry, m.mark, m.seen);
    const auto info = activities->get<Info>(m.mark);
    const int row = info ? rowOf(*info, m.errand) : -1;
    if (row >= 0) activities->change<Info>(m.mark, [row](Info& record) { record.errands[row].taken = 1; });
    page().recordChanged(m.mark);
    if (!page().isChosen(m.mark) || row < 0) return;
    auto* list = page().canvasOf(HeroActivity)->Find<D_ListBox>("ListBox");
    if (row >= list->Count()) return;
    const HeroErrand& errand = info->errands[row];
    page().fly(flightsFrom(list->Data(row)->Find<D_Canvas>("ItemCanvas.Rewards"),
                           goodsOf(Message::entries(errand.rewards, errand.rewardCount))));
}

// --- The panel of each game

struct Kind {
    ActivityKind kind;
    const char* canvas;
    std::unique_ptr<ActivityPanel> (*create)();
};
std::unique_ptr<ActivityPanel> makeHeroPanel() { return std::make_unique<HeroPanel>(); }
template <auto Caption, class Screen, uint32_t Turns = 0>
std::unique_ptr<ActivityPanel> card() {
    return std::make_unique<CardPanel>(Caption, screen<Screen>, Turns);
}

constexpr Kind kinds[] = {
    {BingoActivity, "BingoCanvas", card<captionOf<MSG_RESP_AC_TAG_BINGO_INFO>, BingoFrame, TextSquaresLeft>},
    {TurntableActivity, "TruntableCanvas",
     card<captionOf<MSG_RESP_AC_TAG_TRUNTABLE_INFO>, TruntableFrame, TextSpinsLeft>},
    {HeroActivity, "HeroCanvas", makeHeroPanel},
    {SmashEggActivity, "SmashEggCanvas",
     card<captionOf<MSG_RESP_AC_TAG_SMASHEGG_INFO>, SmashEggFrame, TextEggsLeft>},
    {SavingBankActivity, "SavingBankCanvas", makeSavingBankPanel},
    {TreasureActivity, "TreasureCanvas", card<captionOfTreasure, TreasureFrame>},
    {LuckyMallActivity, "LuckMallCanvas", card<captionOf<MSG_RESP_AC_TAG_LUCKMALL_INFO>, LuckMallFrame>},
    {FreeLotteryActivity, "FreeLotteryCanvas", makeFreeLotteryPanel},
};
static_assert(hasRowForEach(kinds, &Kind::kind, 0, ActivityKinds - 1));

}  // namespace

std::unique_ptr<ActivityPanel> ActivityPanel::create(ActivityKind kind) { return kinds[kind].create(); }
const char* ActivityPanel::canvasName(ActivityKind kind) { return kinds[kind].canvas; }

void InstallActivityPanels() {
    Messages::on<MSG_RESP_AC_HERO_GAIN>(HeroPanel::gained);
    InstallSavingBank();
    InstallFreeLottery();
}
