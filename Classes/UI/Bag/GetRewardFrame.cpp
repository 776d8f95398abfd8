#include "Classes/UI/Bag/GetRewardFrame.h"

#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/GiftRecord.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/AudioManager.h"
#include "Classes/UI/Bag/BagFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr int BoxSound = 1041, PrizeSound = 1042;
constexpr int AboveScreens = -3;  // priority
constexpr size_t MostCells = 10;
constexpr float BoxSeconds = 1, Between = 0.2f, FlightSeconds = 0.22f;
enum : uint32_t { TextOk = 1, TextNext = 42073, TextMore = 42084, TextOpenMore = 34612 };

// Fewer things stand closer together: each between two of the ten places.
struct Place {
    size_t a, b;
};
const std::vector<Place> places[] = {{},
                                     {{0, 9}},
                                     {{1, 6}, {3, 8}},
                                     {{0, 6}, {2, 7}, {3, 9}},
                                     {{0, 1}, {2, 2}, {3, 4}, {5, 6}},
                                     {{0, 1}, {2, 2}, {3, 4}, {5, 6}, {7, 7}},
                                     {{0, 1}, {2, 2}, {3, 4}, {5, 6}, {7, 7}, {8, 9}}};

}  // namespace

GetRewardFrame::GetRewardFrame() : BaseFrame("GetReward.xml") {
    m_bCenter = true;
    m_bShade = true;
}

// --- What is won

void GetRewardFrame::GoShowItem(const Message& message) {
    auto m = message.as<MSG_RESP_GETITEMGIFT>();
    add({Gift, m.gift, m.left, rewardsOf(m)});
}

void GetRewardFrame::GoShowItemLottery(const Message& message) {
    struct MSG_RESP_ITEMLOTTERY {  // 2509
        MsgHead head;
        uint32_t draws;
        int16_t count;
        ItemInfo items[10];
    };
    auto m = message.as<MSG_RESP_ITEMLOTTERY>();
    Won won{m.draws <= 1 ? OneDraw : TenDraws, 0, 0, {}};
    for (ItemInfo item : Message::entries(m.items, m.count))
        won.rewards.push_back({GiftItem, item.id, item.count});
    add(std::move(won));
}

void GetRewardFrame::GoShowSepcialItemLottery(const Message& message) {
    struct MSG_RESP_SPECIALITEMLOTTERY {  // 2515
        MsgHead head;
        ItemInfo item;
    };
    const ItemInfo item = message.as<MSG_RESP_SPECIALITEMLOTTERY>().item;
    add({SpecialDraw, 0, 0, {{GiftItem, item.id, item.count}}});
}

void GetRewardFrame::GoShowEctypeReward(uint16_t valley, int first, int last) {
    const T_DungenGroup* row = StaticDB::Instance()->GetDungenGroup(valley);
    std::map<uint16_t, int32_t> sums;  // by their kind there
    for (int i = std::max(first, 0); row && i <= last && i < int(row->starRewards.size()); ++i)
        for (ItemInfo gift : row->starRewards[size_t(i)].items) sums[gift.id] += gift.count;
    constexpr int kinds[] = {-4, -3, -99};  // keepsakes, ribbons, sparks
    Won won{Valley, 0, 0, {}};
    for (auto [kind, sum] : sums)
        if (kind < std::size(kinds)) won.rewards.push_back({kinds[kind], 0, sum});
    if (!won.rewards.empty()) add(std::move(won));
}

void GetRewardFrame::add(Won won) {
    m_waiting.push_back(std::move(won));
    if (!IsShow()) return Show();
    if (m_state == Idle) next();
    if (m_state == Landed) offerMore();
}

// --- Showing it

void GetRewardFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    find(m_box, "BoxCa");
    find(m_area, "AllItem");
    find(m_exit, "ExitBtn");
    find(m_again, "AgainBtn");
    onClick(m_exit, &GetRewardFrame::_exitClick);
    onClick(m_again, &GetRewardFrame::_againClick);
    m_cells.resize(MostCells);
    for (size_t i = 0; i < MostCells; ++i) {
        find(m_cells[i], formatText("AllItem.CanvasItem_%d", int(i) + 1));
        m_cells[i]->setTag(int(i));
        onClick(m_cells[i], &GetRewardFrame::_cellClick, Silent);
        m_homes.push_back(m_cells[i]->getPosition());
    }
}

void GetRewardFrame::_setText() {
    BaseFrame::_setText();
    m_exit->Find<D_Label>("Label")->SetText(GetTextInfo(TextOk));
}

void GetRewardFrame::_initData() {
    if (StepManager::Instance()->IsRunning()) StepManager::Instance()->Pause();
    next();
}

void GetRewardFrame::next() {
    if (m_waiting.empty()) return;
    m_won = std::move(m_waiting.front());
    m_waiting.pop_front();
    if (m_won.source == Gift && CItemMgr::GetItemDBInfo(m_won.gift))
        CItemMgr::Instance()->UpdateOneItem({m_won.gift, m_won.left}, false);
    openBox();
}

void GetRewardFrame::openBox() {
    m_state = Flying;
    m_launched = 0;
    for (D_Canvas* cell : m_cells) {
        cell->stopActions();
        cell->setVisible(false);
    }
    m_exit->setVisible(false);
    m_again->setVisible(false);
    AudioManager::Instance()->PlayEffect(BoxSound);
    m_box->stopActions();
    m_box->setScale(0.3f);
    m_box->run(
        Sequence::create({ScaleTo::create(FlightSeconds, 1.2f), ScaleTo::create(FlightSeconds, 1),
                          Delay::create(BoxSeconds - 2 * FlightSeconds), Call::create(bind(this, [this] {
                              Scheduler::schedule(bind(this, &GetRewardFrame::_launch), Between);
                          }))}));
}

void GetRewardFrame::_launch(float) {
    const size_t count = std::min(m_won.rewards.size(), MostCells);
    if (m_launched >= count) return landed();
    const size_t i = m_launched++;
    D_Canvas* cell = m_cells[i];
    showReward(cell, m_won.rewards[i]);
    const Place place = count < std::size(places) ? places[count][i] : Place{i, i};
    const Point home = (m_homes[place.a] + m_homes[place.b]) * 0.5f;
    cell->setVisible(true);
    cell->setScale(0.3f);
    cell->setRotation(-180);
    cell->setPosition({m_area->getContentSize().width / 2, m_area->getContentSize().height});
    cell->run(Together::create({RotateTo::create(FlightSeconds, 0), ScaleTo::create(FlightSeconds, 1),
                                MoveTo::create(FlightSeconds, home)}));
    AudioManager::Instance()->PlayEffect(PrizeSound);
}

void GetRewardFrame::landed() {
    Scheduler::unschedule(bind(this, &GetRewardFrame::_launch));
    m_state = Landed;
    offerMore();
}

// The next reward, one more of the same, or nothing but to leave.
void GetRewardFrame::offerMore() {
    const CItemMgr* bag = CItemMgr::Instance();
    const bool more = !m_waiting.empty();
    std::string again;
    if (more)
        again = GetTextInfo(TextNext);
    else if (m_won.source == OneDraw || m_won.source == TenDraws)
        again = formatText("x%d  (%d)", m_won.source == TenDraws ? 10 : 1,
                           StaticDB::Instance()->drawPrice(m_won.source == TenDraws));
    else if (m_won.source == Gift && m_won.gift && m_won.left)
        again = bag->IsBatchOpenGift(m_won.gift) ? GetTextInfo(TextOpenMore)
                                                 : formatText(GetTextInfo(TextMore), m_won.left);
    m_exit->setVisible(!more);
    m_again->setVisible(!again.empty());
    m_again->SetTouchEnable(true);
    m_again->Find<D_Label>("Label")->SetText(again);
}

void GetRewardFrame::_cellClick(D_Control* cell) {
    const auto i = size_t(cell->getTag());
    if (m_state != Landed || i >= m_won.rewards.size() || m_won.rewards[i].type != GiftItem) return;
    SetPopFrame(ItemInfoPopFrame::Instance());
    ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, m_won.rewards[i].id, m_won.rewards[i].count, {});
}

void GetRewardFrame::_againClick(D_Control*) {
    m_state = Idle;
    if (!m_waiting.empty()) return next();
    m_again->SetTouchEnable(false);  // until the answer is there
    CItemMgr* bag = CItemMgr::Instance();
    if (m_won.source == Gift) {
        if (bag->IsBatchOpenGift(m_won.gift)) {
            bag->BatchOpenGift(m_won.gift, 1);
        } else if (int error = bag->CheckUseItemValid(m_won.gift)) {
            Close();
            bag->AlertUseItemError(error, BagFrame::Instance());
        } else {
            FunctionHelp::WantToDo(HelpUseItem, {-1, m_won.gift, 1}, nullptr);
        }
        return;
    }
    const bool ten = m_won.source == TenDraws;
    if (bag->CheckBagGridIsFull(1, nullptr)) return;
    if (GetMainPlayer()->GetCredit() < StaticDB::Instance()->drawPrice(ten))
        FunctionHelp::WantToDo(ten ? HelpTenDraws : HelpDraw, nullptr);
    else
        RequestItemLottery(ten ? 2 : 1);
}

void GetRewardFrame::_exitClick(D_Control*) {
    const Source source = m_won.source;
    Close(true);
    followUp(source);
}

// Back to where it was won.
void GetRewardFrame::followUp(Source source) {
    if (source == Gift) BagFrame::Instance()->newShow();
    if (source == Valley) Screens::showAgain("DungenMainFrame");
    if (source == OneDraw || source == TenDraws || source == SpecialDraw) Screens::show("ItemShopFrame");
}

void GetRewardFrame::Close(bool animated) {
    Scheduler::unschedule(bind(this, &GetRewardFrame::_launch));
    if (m_box) m_box->stopActions();
    m_state = Idle;
    m_waiting.clear();
    m_won = {};
    BaseFrame::Close(animated);
}
