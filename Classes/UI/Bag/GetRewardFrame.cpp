#include "Classes/UI/Bag/GetRewardFrame.h"

#include <algorithm>
#include <iterator>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Common/RewardName.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr int BoxSound = 1041, PrizeSound = 1042;
constexpr int BoxEffect = 13, OpenEffect = 38;
constexpr int PurpleItem = 3, BestEgg = 3;  // qualities
constexpr size_t MostCells = 10;
constexpr float BoxSeconds = 1, RiseSeconds = 0.28f, TickSeconds = 0.2f, FlightSeconds = 0.22f;
constexpr float FirstScale = 0.3f;  // of the box and the rewards when they appear
constexpr uint32_t TextNext = 42073;

// Positions for up to six rewards, by how many there are. Each reward is in the middle between the cells `a`
// and `b`, which are two of ten.
struct Place {
    size_t a, b;
};
const std::vector<Place> places[] = {{},
                                     {{0, 9}},
                                     {{1, 6}, {3, 8}},
                                     {{0, 6}, {2, 7}, {3, 9}},
                                     {{1, 1}, {3, 3}, {6, 6}, {8, 8}},
                                     {{0, 1}, {2, 2}, {3, 4}, {6, 6}, {8, 8}},
                                     {{0, 1}, {2, 2}, {3, 4}, {5, 6}, {7, 7}, {8, 9}}};

// Returns the effects behind a reward.
std::vector<int> shineOf(const Goods& reward) {
    const std::vector<int> none, fine{14}, precious{64, 65}, bestItem{63, 64, 65}, bestPet{121, 122, 65};
    if (reward.type == RewardItem) {
        const T_ItemInfo* item = itemTables().GetItemDBInfo(uint16_t(reward.id));
        if (!item || !item->Quality) return none;
        return item->Quality == PurpleItem ? bestItem : fine;
    }
    if (reward.type == RewardPetEgg) return reward.id == BestEgg ? precious : fine;
    if (reward.type != RewardHero && reward.type != RewardHeroSoul && reward.type != RewardPet) return none;
    const T_HeroInfo* hero = heroTables().GetHeroInfo(uint16_t(reward.id));
    const bool best = hero && hero->Quality == QualityPurple;
    if (reward.type == RewardPet) return best ? bestPet : none;
    return best ? precious : fine;
}

}  // namespace

GetRewardFrame::GetRewardFrame() : BaseFrame("GetReward.xml") {
    m_bCenter = true;
    m_bShade = true;
}

GetRewardFrame* GetRewardFrame::Instance() { return single<GetRewardFrame>(); }

void GetRewardFrame::present(Won won) {
    m_waiting.push_back(std::move(won));
    if (!IsShow()) {
        if (StepManager::Instance()->IsRunning()) StepManager::Instance()->Pause();
        return BaseFrame::Show();
    }
    if (m_state == Idle) next();
    if (m_state == Landed) showButtons();
}

void GetRewardFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    find(m_box, "BoxCa");
    find(m_area, "AllItem");
    find(m_hero, "AllItem.HeroCanvas");
    onClick("ExitBtn", [this] { leave(); });
    onClick("AgainBtn", [this] {
        const RewardButton again = m_won.again;  // a copy, since the request may close this window
        if (!again.request) return;
        const bool isSent = again.price ? m_buys.ask(again.request) : again.request();
        if (isSent) m_state = Idle;
    });
    for (size_t i = 0; i < MostCells; ++i) {
        m_cells.push_back(get<D_Canvas>(formatText("AllItem.CanvasItem_%d", int(i) + 1)));
        m_homes.push_back(m_cells[i]);
    }
    m_heroHome = m_hero;
}

void GetRewardFrame::_initData() {
    if (StepManager::Instance()->IsRunning()) StepManager::Instance()->Pause();
    next();
}

void GetRewardFrame::next() {
    if (m_waiting.empty()) return;
    m_won = std::move(m_waiting.front());
    m_waiting.pop_front();
    openBox();
}

void GetRewardFrame::openBox() {
    m_state = Flying;
    m_launched = 0;
    m_ticksAfterLast = 0;
    ResetBuyBtn();
    m_shine.stop();
    m_stage.stop();
    Scheduler::unschedule(bind(this, &GetRewardFrame::_launch));
    const auto clear = [](D_Canvas* cell) {
        cell->stopActions();
        cell->setVisible(false);
    };
    std::ranges::for_each(m_cells, clear);
    clear(m_hero);
    show("ExitBtn", false);
    show("AgainBtn", false);
    setText("PrizeName", "");
    AudioManager::Instance()->PlayEffect(BoxSound);
    m_box->SetPicture("ImgBox", m_won.box);
    m_box->stopActions();
    m_box->setScale(FirstScale);
    m_shine.add(BoxEffect, m_box);
    // The box grows, waits a moment, and becomes smaller to leave space for the rewards.
    const float size = m_won.bigBox ? 1.2f : 1, smaller = m_won.bigBox ? 1 : 0.8f;
    constexpr float bounce = 1.2f;
    m_box->run(
        Sequence::create({ScaleTo::create(FlightSeconds, size * bounce), ScaleTo::create(FlightSeconds, size),
                          Delay::create(BoxSeconds - 2 * FlightSeconds),
                          ScaleTo::create(RiseSeconds, smaller), Call::create(bind(this, [this] {
                              m_shine.add(OpenEffect, m_box);
                              m_box->SetPicture("ImgBox", m_won.openBox);
                              Scheduler::schedule(bind(this, &GetRewardFrame::_launch), TickSeconds);
                          }))}));
}

// Fills a cell with a reward. A hero who is the only reward is shown on a stage, as after recruiting.
D_Canvas* GetRewardFrame::fill(size_t index) {
    const Goods& reward = m_won.rewards[index];
    const T_HeroInfo* hero = m_won.rewards.size() == 1 && reward.type == RewardHero
                                 ? heroTables().GetHeroInfo(uint16_t(reward.id))
                                 : nullptr;
    if (!hero) {
        showPrize(m_cells[index], reward, this);
        return m_cells[index];
    }
    ShowHeroOnStage(m_hero->Find<D_Image>("Figure"), m_hero->Find<D_Image>("Stage"), *hero, m_stage);
    m_hero->setVisible(true);
    return m_hero;
}

// Called in each tick: lets the next reward fly out of the box.
void GetRewardFrame::_launch(float) {
    constexpr int ticksUntilButtons = 3;
    const size_t count = std::min(m_won.rewards.size(), MostCells);
    if (m_launched >= count) {
        ++m_ticksAfterLast;
        if (m_ticksAfterLast >= ticksUntilButtons) allLanded();
        return;
    }
    const size_t i = m_launched++;
    const Goods reward = m_won.rewards[i];
    D_Canvas* cell = fill(i);
    // Up to `few` rewards are shown larger: 150 units wide instead of 112.
    constexpr size_t few = 5;
    const float size = cell != m_hero && count <= few ? 150 / 112.f : 1;
    const Place place = count < std::size(places) ? places[count][i] : Place{i, i};
    const Point home = cell == m_hero ? m_heroHome.at() : (m_homes[place.a].at() + m_homes[place.b]) * 0.5f;
    cell->SetScaleFixed(size);  // taps restore this size
    cell->setScale(FirstScale);
    cell->setRotation(-180);
    cell->setPosition({m_area->getContentSize().width / 2, m_area->getContentSize().height});
    cell->run(Together::create(
        {RotateTo::create(FlightSeconds, 0), ScaleTo::create(FlightSeconds, size),
         Sequence::create({MoveTo::create(FlightSeconds, home),
                           Call::create(bind(this, [=, this] { landed(cell, reward); }))})}));
}

void GetRewardFrame::landed(D_Canvas* cell, const Goods& reward) {
    for (int effect : shineOf(reward)) m_shine.add(effect, cell);
    if (m_won.rewards.size() == 1) setText("PrizeName", rewardName(reward));
    AudioManager::Instance()->PlayEffect(PrizeSound);
}

void GetRewardFrame::allLanded() {
    Scheduler::unschedule(bind(this, &GetRewardFrame::_launch));
    m_state = Landed;
    showButtons();
}

// Shows the buttons: to see the next rewards, to draw or open more, or only to leave.
void GetRewardFrame::showButtons() {
    const bool othersWait = !m_waiting.empty(), offersMore = !othersWait && m_won.again.request;
    constexpr float besideTheOther = 110;
    D_Control* exit = get("ExitBtn");
    const float inTheMiddle =
        (layout()->GetRoot()->getContentSize().width - exit->getContentSize().width) / 2;
    exit->setVisible(true);
    if (offersMore)
        placeFromStart(exit, besideTheOther);
    else
        exit->setPositionX(inTheMiddle);
    setText("ExitBtn.Label", othersWait ? TextNext : Texts::Ok);
    show("AgainBtn", offersMore);
    show("ExitBtn.Quiet", offersMore);
    if (!offersMore) return;
    const RewardButton& again = m_won.again;
    show("AgainBtn.Buy", again.price > 0);
    setText("AgainBtn.Label", again.price ? "" : again.text);
    setText("AgainBtn.Buy.Label", again.text);
    showPrice(get<D_Canvas>("AgainBtn.Buy.Price"), {RewardCredits, 0, again.price});
}

void GetRewardFrame::leave() {
    m_state = Idle;
    if (!m_waiting.empty()) return next();
    const auto after = m_won.after;
    Close(true);
    if (after) after();
    g_bDoCheckNotify = true;
}

void GetRewardFrame::Close(bool animated) {
    Scheduler::unschedule(bind(this, &GetRewardFrame::_launch));
    if (m_box) m_box->stopActions();
    m_shine.stop();
    m_stage.stop();
    ResetBuyBtn();
    m_state = Idle;
    m_waiting.clear();
    m_won = {};
    BaseFrame::Close(animated);
    // News and guides, which have waited for this window, can go on.
    FrameManager::Instance()->Forget(this);
}
