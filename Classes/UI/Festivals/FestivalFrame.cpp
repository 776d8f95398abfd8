#include "Classes/UI/Festivals/FestivalFrame.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Player/FullStores.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/RewardName.h"
#include "Classes/UI/Festivals/FestExchangePopFrame.h"
#include "Classes/UI/Festivals/FestivalHeroSelectFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextPrecious = 1821,
    TextLeft = 1906,
    TextTooLittle = 2204,
    TextTooOften = 2205,
    TextChooseHeroes = 2212,
    TextTitle = 993600,
    TextTokensFrom = 993608
};

// Returns the page for festivals that take heroes, or the page for all others.
const char* pageOf(bool takesHeroes) { return takesHeroes ? "CanvsMain_2" : "CanvsMain_1"; }

// The heroes that a swap takes, except kinds that the game doesn't know.
std::vector<FestivalHeroInfo> wantedHeroes(const FestivalExchange& exchange) {
    std::vector<FestivalHeroInfo> heroes;
    for (const FestivalHeroInfo& hero : exchange.heroes)
        if (heroTables().GetHeroInfo(hero.kind)) heroes.push_back(hero);
    return heroes;
}

bool isAffordable(const FestivalExchange& exchange) {
    return std::ranges::all_of(PlayerFestival::filled(exchange.costs), PlayerFestival::IsEnoughCoin);
}

}  // namespace

// --- Choosing a festival

void FestivalFrame::Show() {
    if (playerFestivals->IsOpen()) FormBase::Show();
}

void FestivalFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"});
    m_tabs.onChoose([this](int tab) {
        if (m_shown[size_t(tab)] != m_festival) setFrameTab(m_shown[size_t(tab)]);
    });
    for (bool takesHeroes : {false, true}) {
        const std::string page = pageOf(takesHeroes);
        find(m_lists[takesHeroes], page + ".ListBox");
        onClick(page + ".HelpImg", [this] { InfoHelpFrame::Instance()->Show(this, HelpFestival); });
    }
}

void FestivalFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvsMain_2.LabeTimeTag", TextLeft);
    setText("SourceLabel", TextTokensFrom);
}

void FestivalFrame::_initData() {
    FormBase::_initData();
    m_shown.clear();
    for (const PlayerFestival::Festival& festival : playerFestivals->festivals()) {
        if (!festival.isOpen() || int(m_shown.size()) == m_tabs.count()) continue;
        m_tabs.setText(int(m_shown.size()), festival.name);
        m_shown.push_back(festival.id);
    }
    for (int tab = 0; tab < m_tabs.count(); ++tab) m_tabs.show(tab, size_t(tab) < m_shown.size());
    if (!m_shown.empty()) setFrameTab(m_shown[0]);
}

// Shows the current festivals again. The selected one stays selected while it is open, and heroes whom the
// player has chosen and still owns stay chosen.
void FestivalFrame::Refresh() {
    if (!IsShow()) return;
    if (!playerFestivals->IsOpen()) return Close();
    const int before = m_festival;
    const auto rows = m_rows;
    _initData();
    if (before != m_festival && std::ranges::count(m_shown, before)) setFrameTab(before);
    if (before != m_festival) return;
    for (const UIListItem& old : rows) {
        UIListItem* row = rowOf(old.exchange);
        if (!row) continue;
        for (size_t place = 0; place < old.heroes.size(); ++place)
            if (old.heroes[place] && ownHero(old.heroes[place])) row->heroes[place] = old.heroes[place];
    }
    updateList();
}

void FestivalFrame::RespFestivalExchangeSuccess() {
    if (!IsShow()) return;
    FestivalHeroSelectFrame::Instance()->Close();
    const auto before = m_rows;
    setFrameTab(m_festival);
    // If the rows now show other swaps, ignores taps of a player who hasn't seen the new ones yet.
    constexpr auto id = &UIListItem::exchange;
    if (!std::ranges::equal(before, m_rows, {}, id, id)) m_lists[takesHeroes()]->markAsNew();
}

bool FestivalFrame::takesHeroes() const {
    const auto* festival = playerFestivals->GetFestivalInfo(m_festival);
    return festival && festival->takesHeroes();
}

void FestivalFrame::setFrameTab(int id) {
    const PlayerFestival::Festival* festival = playerFestivals->GetFestivalInfo(id);
    if (!festival) return;
    m_festival = id;
    m_tabs.select(int(std::ranges::find(m_shown, id) - m_shown.begin()));
    show(pageOf(true), festival->takesHeroes());
    show(pageOf(false), !festival->takesHeroes());
    constexpr size_t tabsBesideLabel = 2;  // with more tabs, there is no space for the label
    show("SourceLabel", !festival->takesHeroes() && m_shown.size() <= tabsBesideLabel);
    const std::string banner = formatText("ui/res/festival/%d.png", festival->banner);
    setPicture("CanvsMain_1.ImgIcon", engine::exists(banner) ? banner : "ui/res/festival/0.png");
    m_openCard = {};
    Update();
    initExchangeData();
    updateList();
}

void FestivalFrame::Update() {
    if (!IsShow()) return;
    const float left = playerFestivals->GetSurplusTime(m_festival);
    const std::string label = std::string(pageOf(takesHeroes())) + ".LabeTime";
    show(label, left > 0);
    constexpr bool roundUp = true;
    setText(label, besideClock(timeLeftText(int64_t(left), roundUp)));
}

// --- The swaps

const FestivalExchange* FestivalFrame::exchangeOf(const UIListItem& row) const {
    return playerFestivals->GetFestivalExchange(m_festival, row.exchange);
}

bool FestivalFrame::canExchange(const UIListItem& row) const {
    const FestivalExchange* entry = exchangeOf(row);
    if (!entry || row.status != UIListItem::Possible) return false;
    const size_t wanted = takesHeroes() ? wantedHeroes(*entry).size() : 0;
    constexpr uint32_t notChosen = 0;
    return !std::ranges::count(std::span(row.heroes).first(wanted), notChosen);
}

FestivalFrame::UIListItem* FestivalFrame::rowOf(uint16_t exchange) {
    const auto row = std::ranges::find(m_rows, exchange, &UIListItem::exchange);
    return row == m_rows.end() ? nullptr : &*row;
}

void FestivalFrame::initExchangeData() {
    m_rows.clear();
    const auto* festival = playerFestivals->GetFestivalInfo(m_festival);
    for (const FestivalExchange& entry : Message::entries(festival->exchanges, festival->exchangeCount)) {
        // If the swap takes two heroes, there are no other costs.
        const bool needsGoods = !festival->takesHeroes() || wantedHeroes(entry).size() < 2;
        const bool soldOut =
            entry.limit && playerFestivals->GetFestivalExchangeNum(m_festival, entry.id) >= entry.limit;
        auto status = UIListItem::Possible;
        if (soldOut)
            status = UIListItem::TooOften;
        else if (needsGoods && !isAffordable(entry))
            status = UIListItem::TooLittle;
        m_rows.push_back({.status = status, .exchange = entry.id});
    }
    // First the swaps that the player can make, and last those that he has made too often.
    std::ranges::sort(m_rows, {}, [this](const UIListItem& row) {
        return std::tuple(!canExchange(row), row.status == UIListItem::TooOften, row.exchange);
    });
}

void FestivalFrame::updateList() {
    D_ListBox* list = m_lists[takesHeroes()];
    const bool staysScrolled = list->Count() == int(m_rows.size());
    list->Build(int(m_rows.size()), staysScrolled, list->GetViewOffset());
    for (int row = 0; row < list->Count(); ++row)
        updateExchangeListItem(list->Data(row)->Find<D_Canvas>("ItemCanvas"), size_t(row));
}

void FestivalFrame::updateExchangeListItem(D_Canvas* canvas, size_t row) {
    // Y positions of the button's label, with and without a number below it.
    constexpr float aboveNumber = 18, alone = 11;
    const FestivalExchange* entry = exchangeOf(m_rows[row]);
    if (!entry) return;
    auto* button = canvas->Find<D_Canvas>("ExchangeBtn");
    onTap(button, this, [this, row] { exchangeClick(row); });
    button->SetText("Label", Texts::Swap);
    button->Show("NumLabel", entry->limit);
    button->SetText(
        "NumLabel",
        formatText("%d/%d", playerFestivals->GetFestivalExchangeNum(m_festival, entry->id), entry->limit));
    button->Find("Label")->setPositionY(uiScaled(entry->limit ? aboveNumber : alone));
    if (takesHeroes())
        showGroups(canvas, row);
    else
        showGoods(canvas, *entry);
    // The button is only grey, not disabled, since a tap on it shows why the swap isn't possible.
    const bool can = canExchange(m_rows[row]);
    button->Find("Img")->SetGray(!can);
    canvas->SetPicture("ImgArrow", can ? "ui/res/arrow_right.png" : "ui/res/arrow_right_r.png");
}

// --- Swaps of items: the costs, an arrow, and the rewards

void FestivalFrame::showGoods(D_Canvas* canvas, const FestivalExchange& exchange) {
    const float x = showSwap(canvas, exchange, this);
    const auto rewards = PlayerFestival::filled(exchange.rewards);
    // The name of a single reward is shown if the row has enough space for it.
    constexpr float beforeButton = 716, shortest = 150, gap = 4;
    auto* name = canvas->Find<D_Label>("PrizeLabel");
    name->SetText(rewards.size() == 1 && beforeButton - x >= shortest ? rewardName(rewards[0]) : "");
    name->setContentSize({uiScaled(beforeButton - x), name->getContentSize().height});
    placeFromStart(name, x + gap);
}

// --- Swaps of heroes, or of a hero and items

// The first two groups contain what the player gives, the third one his rewards.
void FestivalFrame::showGroups(D_Canvas* canvas, size_t row) {
    constexpr int costGroups = 2, rewardGroup = 3;
    const FestivalExchange& entry = *exchangeOf(m_rows[row]);
    const auto group = [&](int number) { return canvas->Find<D_Canvas>(formatText("ItemCanvas%d", number)); };
    int used = 0;
    for (const FestivalHeroInfo& hero : wantedHeroes(entry)) {
        const auto place = size_t(used);
        D_Canvas* card = group(++used);
        card->setVisible(true);
        card->Show("ItemCanvas", false);
        card->Show("HeroCanvs");
        bindHeroData(card->Find<D_Canvas>("HeroCanvs"), row, place, hero);
    }
    const std::vector<Goods> costs = PlayerFestival::filled(entry.costs);
    if (used < costGroups && !costs.empty()) showGroup(group(++used), costs, SwapSide::Cost);
    while (used < costGroups) group(++used)->setVisible(false);
    showGroup(group(rewardGroup), PlayerFestival::filled(entry.rewards), SwapSide::Reward);
}

void FestivalFrame::showGroup(D_Canvas* group, const std::vector<Goods>& goods, SwapSide side) {
    constexpr size_t cells = 4;
    constexpr uint8_t used = 255, empty = 123;  // opacity of a cell's background
    group->setVisible(true);
    group->Show("HeroCanvs", false);
    group->Show("ItemCanvas");
    for (size_t i = 0; i < cells; ++i) {
        const int number = int(i) + 1;
        const bool isUsed = i < goods.size();
        auto* cell = group->Find<D_Canvas>(formatText("ItemCanvas.Item_%d", number));
        cell->setVisible(isUsed);
        if (isUsed) showSwapped(cell, goods[i], side, this);
        group->Find<D_Image>(formatText("ItemCanvas.Bkg_%d", number))->setOpacity(isUsed ? used : empty);
    }
}

void FestivalFrame::bindHeroData(D_Canvas* card, size_t row, size_t place, const FestivalHeroInfo& wanted) {
    const UIListItem& item = m_rows[row];
    const bool canChoose = item.status != UIListItem::TooOften;
    const Hero* hero = item.heroes[place] ? ownHero(item.heroes[place]) : nullptr;
    showFestivalHero(card, hero, wanted);
    card->Show("SelImg", hero);
    card->Show("ChangeImg", canChoose && !hero && FestivalHeroSelectFrame::hasFestivalHero(wanted));
    onTap(card, this, [this, wanted, place, exchange = item.exchange] {
        UIListItem* row = rowOf(exchange);
        if (!row) return;
        m_openCard = {exchange, place};
        SetPopFrame(FestivalHeroSelectFrame::Instance());
        FestivalHeroSelectFrame::Instance()->Show(wanted, row->heroes[place]);
    });
    card->SetTouchEnable(canChoose);
}

bool FestivalFrame::IsHeroSelected(uint32_t hero) const {
    return std::ranges::any_of(
        m_rows, [hero](const UIListItem& row) { return std::ranges::count(row.heroes, hero); });
}

void FestivalFrame::SetHeroSelect(uint32_t hero) {
    UIListItem* chosen = rowOf(m_openCard.exchange);
    if (!chosen || chosen->heroes[m_openCard.place] == hero) return;
    // Heroes can be chosen for one swap at a time.
    for (UIListItem& row : m_rows)
        if (&row != chosen) row.heroes = {};
    chosen->heroes[m_openCard.place] = hero;
    updateList();
}

// --- Swapping

void FestivalFrame::exchangeClick(size_t index) {
    const UIListItem& row = m_rows[index];
    const FestivalExchange* entry = exchangeOf(row);
    if (!entry) return;
    if (row.status != UIListItem::Possible)
        return say(row.status == UIListItem::TooLittle ? TextTooLittle : TextTooOften);
    if (!canExchange(row)) return say(TextChooseHeroes);
    if (!checkRewardItemNum(*entry)) return;
    if (takesHeroes()) {
        m_pending = entry->id;
        const std::string precious = preciousAmong(row.heroes);
        AlertFrame::Instance()->Show(AlertSwapHeroes, {}, this);
        if (precious.empty()) return;
        AlertFrame::Instance()->SetTip(GetTextInfo(TextPrecious));
        return AlertFrame::Instance()->SetNote(precious);
    }
    SetPopFrame(FestExchangePopFrame::Instance());
    FestExchangePopFrame::Instance()->Show(m_festival, entry->id);
}

bool FestivalFrame::checkRewardItemNum(const FestivalExchange& exchange) {
    std::vector<ItemInfo> items;
    for (const Goods& reward : PlayerFestival::filled(exchange.rewards)) {
        if (reward.type == RewardItem) {
            items.push_back({uint16_t(reward.id), uint16_t(reward.amount)});
            continue;
        }
        const int64_t room = PlayerFestival::roomFor(reward);
        if (room >= 0 && room < reward.amount) {
            sayResFull(kindOfResource(reward.type));
            return false;
        }
    }
    const ADDITEM_ERROR error = CItemMgr::Instance()->CheckAddBunchItemToBagValid(items);
    if (error) CItemMgr::Instance()->ShowAddItemErrorTip(error, this);
    return !error;
}

bool FestivalFrame::DoRequestFestivalExchange() {
    const UIListItem* row = rowOf(m_pending);
    if (!row) return false;
    std::vector<uint32_t> heroes;
    for (uint32_t hero : row->heroes)
        if (hero) heroes.push_back(hero);
    constexpr int once = 1;
    return playerFestivals->MyRequestFestivalExchange(m_festival, m_pending, once, heroes, this);
}
