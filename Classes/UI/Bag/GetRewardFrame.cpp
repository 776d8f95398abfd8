#include "Classes/UI/Bag/GetRewardFrame.h"

#include <algorithm>
#include <map>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Bag/BagFrame.h"
#include "Classes/UI/Bag/Reward.h"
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
constexpr float BoxSeconds = 1, RiseSeconds = 0.28f, Between = 0.2f, FlightSeconds = 0.22f;
enum : uint32_t { TextNext = 42073, TextMore = 42084, TextOpenMore = 34612 };

// Positions for up to six rewards: each is in the middle between two of the ten cells.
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

void backToItemShop() { Screens::show("ItemShopFrame"); }
void backToBag() {
    if (GameLogic::Instance()->GetState() == StateMainCity) BagFrame::Instance()->newShow();
}

// Requests another draw, or ten. Returns false if it has requested nothing, for example with too few sparks.
bool drawAgain(bool ten) {
    if (CItemMgr::Instance()->CheckBagGridIsFull(1, nullptr)) return false;
    if (ownCredit() < itemTables().drawPrice(ten)) {
        GetRewardFrame::Instance()->Close();
        FunctionHelp::WantToDo(ten ? HelpTenDraws : HelpDraw,
                               dynamic_cast<FormBase*>(Screens::get("ItemShopFrame")));
        return false;
    }
    return RequestItemLottery(ten ? TenDraws : OneDraw);
}

std::string iconOf(uint16_t item) {
    return itemTables().GetItemDBInfo(item) ? pictureOf({RewardItem, item, 1}).icon : "";
}

bool needsHeroPlace(uint16_t parcel) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(parcel);
    const T_Gift* gift = item ? GetGiftInfo(item->GiftId) : nullptr;
    return gift && gift->Herospace;
}

bool openAgain(uint16_t gift) {
    if (playerItemGifts->IsBatchOpenGift(gift)) return playerItemGifts->BatchOpenGift(gift, 1) == GiftOpens;
    if (int error = playerItemUse->CheckUseItemValid(gift)) {
        GetRewardFrame::Instance()->Close();
        playerItemUse->AlertUseItemError(error, BagFrame::Instance());
        return false;
    }
    FunctionHelp::useAtOnce(gift, nullptr);
    return true;
}

}  // namespace

GetRewardFrame::GetRewardFrame() : BaseFrame("GetReward.xml") {
    m_bCenter = true;
    m_bShade = true;
}

GetRewardFrame* GetRewardFrame::Instance() { return single<GetRewardFrame>(); }

// --- Collecting the rewards

void GetRewardFrame::GoShowItem(const MSG_RESP_GETITEMGIFT& m) {
    CItemMgr* bag = CItemMgr::Instance();
    if (itemTables().GetItemDBInfo(m.gift)) bag->UpdateOneItem({m.gift, m.left}, false);
    if (const auto asked = std::ranges::find(m_unpacked, m.gift, &ItemInfo::id); asked != m_unpacked.end()) {
        const ItemInfo rest = *asked;
        m_unpacked.erase(asked);
        unpack(rewardsOf(m));
        if (rest.count) open(rest);
        return;
    }
    Won won{.rewards = rewardsOf(m), .after = backToBag};
    // The usual pictures show a surprise parcel, closed and open. Gifts that look different have a
    // single picture.
    const std::string opened = iconOf(m.gift);
    if (!opened.empty() && opened != iconOf(SurpriseParcel)) won.box = won.opened = opened;
    if (m.gift && m.left && !playerItemUse->CheckUseItemValid(m.gift)) {
        won.more = playerItemGifts->IsBatchOpenGift(m.gift) ? GetTextInfo(TextOpenMore)
                                                            : formatText(GetTextInfo(TextMore), m.left);
        won.again = [gift = m.gift] { return openAgain(gift); };
    }
    Show(std::move(won));
}

void GetRewardFrame::unpack(const std::vector<Goods>& things) {
    const bool isClosed = m_state == Flying && !m_launched;
    Won* box = isClosed ? &m_won : nullptr;
    if (!m_waiting.empty()) box = &m_waiting.back();
    if (!box || !box->grows) return Show({.rewards = things, .grows = true});
    for (const Goods& thing : things) {
        const auto same = std::ranges::find_if(box->rewards, [&](const Goods& other) {
            return other.type == thing.type && other.id == thing.id;
        });
        if (same == box->rewards.end())
            box->rewards.push_back(thing);
        else
            same->amount += thing.amount;
    }
}

bool GetRewardFrame::open(ItemInfo parcel) {
    const auto first = std::min<uint16_t>(parcel.count, ItemGifts::MostAtOnce);
    if (playerItemGifts->BatchOpenGift(parcel.id, first) != GiftOpens) return false;
    m_unpacked.push_back({parcel.id, uint16_t(parcel.count - first)});
    return true;
}

void GetRewardFrame::ShowParcels(std::vector<ItemInfo> parcels) {
    std::erase_if(parcels, [this](ItemInfo parcel) { return !needsHeroPlace(parcel.id) && open(parcel); });
    if (parcels.empty()) return;
    Won won{.more = GetTextInfo(Texts::Open)};
    for (ItemInfo parcel : parcels) won.rewards.push_back({RewardItem, parcel.id, parcel.count});
    won.again = [this, parcels = std::move(parcels)] {
        return std::ranges::count_if(parcels, [this](ItemInfo parcel) { return open(parcel); }) > 0;
    };
    Show(std::move(won));
}

void GetRewardFrame::GoShowItemLottery(const MSG_RESP_ITEMLOTTERY& m) {
    const bool ten = m.draws > 1;
    Won won{.after = backToItemShop,
            .more = timesText(ten ? 10 : 1),
            .price = itemTables().drawPrice(ten),
            .again = [ten] { return drawAgain(ten); }};
    for (ItemInfo item : Message::entries(m.items, m.count))
        won.rewards.push_back({RewardItem, item.id, item.count});
    Show(std::move(won));
}

void GetRewardFrame::GoShowSepcialItemLottery(const MSG_RESP_SPECIALITEMLOTTERY& message) {
    const ItemInfo item = message.item;
    Show({.rewards = {{RewardItem, item.id, item.count}}, .after = backToItemShop});
}

void GetRewardFrame::GoShowEctypeReward(uint16_t valley, int first, int last) {
    const T_DungenGroup* row = dungeonTables().GetDungenGroup(valley);
    std::map<uint16_t, int32_t> sums;  // by their kind in the table
    for (int i = std::max(first, 0); row && i <= last && i < int(row->starRewards.size()); ++i)
        for (ItemInfo gift : row->starRewards[size_t(i)].items) sums[gift.id] += gift.count;
    constexpr int kinds[] = {RewardKeepsakes, RewardHonor, RewardCredits};
    Won won{.bigBox = true, .after = [] { Screens::showAgain("DungenMainFrame"); }};
    for (auto [kind, sum] : sums)
        if (kind < std::size(kinds)) won.rewards.push_back({kinds[kind], 0, sum});
    if (first == last && first >= 0 && first < 3) {
        won.box = formatText("ui/res/domain/box%d.png", first + 1);
        won.opened = formatText("ui/res/dunge/box%d_open.png", first + 1);
    }
    if (!won.rewards.empty()) Show(std::move(won));
}

void GetRewardFrame::Show(Won won) {
    playerNotices->tell([this, won = std::move(won)] { present(won); });
}

void GetRewardFrame::present(Won won) {
    m_waiting.push_back(std::move(won));
    if (!IsShow()) {
        if (StepManager::Instance()->IsRunning()) StepManager::Instance()->Pause();
        return BaseFrame::Show();
    }
    if (m_state == Idle) next();
    if (m_state == Landed) offerMore();
}

// --- Showing the rewards

void GetRewardFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    find(m_box, "BoxCa");
    find(m_area, "AllItem");
    find(m_hero, "AllItem.HeroCanvas");
    onClick("ExitBtn", [this] { leave(); });
    onClick("AgainBtn", [this] {
        // `again` may close this window, which clears `m_won`.
        const auto again = m_won.again;
        const bool pays = m_won.price;
        if (again && (pays ? m_buys.ask(again) : again())) m_state = Idle;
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
    m_idle = 0;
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
    m_box->setScale(0.3f);
    m_shine.add(BoxEffect, m_box);
    // The box grows, waits a moment, and becomes smaller to leave space for the rewards.
    const float size = m_won.bigBox ? 1.2f : 1;
    m_box->run(Sequence::create(
        {ScaleTo::create(FlightSeconds, size * 1.2f), ScaleTo::create(FlightSeconds, size),
         Delay::create(BoxSeconds - 2 * FlightSeconds), ScaleTo::create(RiseSeconds, m_won.bigBox ? 1 : 0.8f),
         Call::create(bind(this, [this] {
             m_shine.add(OpenEffect, m_box);
             m_box->SetPicture("ImgBox", m_won.opened);
             Scheduler::schedule(bind(this, &GetRewardFrame::_launch), Between);
         }))}));
}

// Fills a cell with a reward. A hero who is the only reward is shown on a stage, as after recruiting.
D_Canvas* GetRewardFrame::fill(size_t place) {
    const Goods& reward = m_won.rewards[place];
    const T_HeroInfo* hero = m_won.rewards.size() == 1 && reward.type == RewardHero
                                 ? heroTables().GetHeroInfo(uint16_t(reward.id))
                                 : nullptr;
    if (!hero) {
        showPrize(m_cells[place], reward, this);
        return m_cells[place];
    }
    ShowHeroOnStage(m_hero->Find<D_Image>("Figure"), m_hero->Find<D_Image>("Stage"), *hero, m_stage);
    m_hero->setVisible(true);
    return m_hero;
}

void GetRewardFrame::_launch(float) {
    constexpr int pause = 3;
    const size_t count = std::min(m_won.rewards.size(), MostCells);
    if (m_launched >= count) {
        if (++m_idle >= pause) allLanded();
        return;
    }
    const size_t i = m_launched++;
    const Goods reward = m_won.rewards[i];
    D_Canvas* cell = fill(i);
    // Up to `few` rewards are shown larger.
    constexpr size_t few = 5;
    const float size = cell != m_hero && count <= few ? 150 / 112.f : 1;
    const Place place = count < std::size(places) ? places[count][i] : Place{i, i};
    const Point home = cell == m_hero ? m_heroHome.at() : (m_homes[place.a].at() + m_homes[place.b]) * 0.5f;
    cell->SetScaleFixed(size);  // taps restore this size
    cell->setScale(0.3f);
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
    offerMore();
}

// Shows the buttons: to see the next rewards, to draw or open more, or only to leave.
void GetRewardFrame::offerMore() {
    const bool waits = !m_waiting.empty(), again = !waits && m_won.again;
    constexpr float besideTheOther = 110;
    D_Control* exit = get("ExitBtn");
    const float alone = (layout()->GetRoot()->getContentSize().width - exit->getContentSize().width) / 2;
    exit->setVisible(true);
    if (again)
        placeFromStart(exit, besideTheOther);
    else
        exit->setPositionX(alone);
    setText("ExitBtn.Label", waits ? TextNext : Texts::Ok);
    show("AgainBtn", again);
    show("ExitBtn.Quiet", again);
    if (!again) return;
    show("AgainBtn.Buy", m_won.price);
    setText("AgainBtn.Label", m_won.price ? "" : m_won.more);
    setText("AgainBtn.Buy.Label", m_won.more);
    showPrice(get<D_Canvas>("AgainBtn.Buy.Price"), {RewardCredits, 0, m_won.price});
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
