/*
 * Runs one window whose content depends on `m_tab`. The public functions that open it store what
 * the view needs, in `m_cell` or `m_result`, and call `open`; `_initData` then shows the controls
 * of that view and calls the function that fills it. `field` looks the cell up anew on each call
 * and may return null, so callers check it before they use it. The button at the bottom leads to
 * `accept`, which closes the window first and then acts according to `m_tab`. For the new level
 * and the boss notice, closing has effects of its own.
 */
#include "Classes/UI/SandTable/STAlertFrame.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Common/RewardName.h"
#include "Classes/UI/SandTable/FieldPicture.h"
#include "Classes/UI/SandTable/TableGoods.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextUncovered = 34359,
    TextChestsInSand = 34427,
    TextPedlarOnMap = 34428,
    TextBossOnMap = 34429,
    TextFromBoss = 34434,
    TextReward = 44212
};
constexpr float FieldSize = 0.3f;
constexpr uint16_t OrderedSound = 159;
constexpr bool GoesToBoss = true, StaysHere = false;  // values of `NC::TableBossSeen`
// The first place belongs to the item, the other two to resources. `_initUI` and `showReward` use
// the same indexes, so the order must match `m_rewards`.
const std::string rewardPlaces[] = {"BossRSCanvas.ItemCanvas", "BossRSCanvas.ResCanvas1",
                                    "BossRSCanvas.ResCanvas2"};

// The controls that each view shows; those of other views are hidden.
const struct {
    STAlertFrame::E_STAlertFrameTab tab;
    std::vector<std::string> controls;
} views[] = {
    {STAlertFrame::LevelRise, {"STLvlUpCanvas", "SubMitCanvas.Label"}},
    {STAlertFrame::FieldInfo, {"FieldCanvs", "InfoCanvs", "SubMitCanvas.Label"}},
    {STAlertFrame::FieldUpgrade,
     {"FieldCanvs", "UpgradeCanvs", "SubMitCanvas.Pill", "SubMitCanvas.NumLabel",
      "SubMitCanvas.ProduceImage"}},
    {STAlertFrame::ShopNotice, {"EventCanvas", "SubMitCanvas.Label"}},
    {STAlertFrame::ChestNotice, {"EventCanvas", "SubMitCanvas.Label"}},
    {STAlertFrame::BossNotice, {"EventCanvas", "SubMitCanvas.Label"}},
    {STAlertFrame::BossReward, {"BossRSCanvas", "SubMitCanvas.Label"}},
};
// Stops the build if a view gets a number but no entry here. `_initData` finds entries by `tab`,
// so their order is free.
static_assert(std::size(views) == STAlertFrame::BossReward + 1);

struct Notice {
    const char* picture;
    uint32_t text;
};
// The notices of the views from `ShopNotice` to `BossNotice`, in this order.
constexpr Notice notices[] = {{"ui/res/main/build.png", TextPedlarOnMap},
                              {"ui/res/defensivebattle/chest.png", TextChestsInSand},
                              {"ui/res/smain/boss_tip.png", TextBossOnMap}};
// `showNotice` uses the distance from `ShopNotice` as an index, here 6 - 3 = 3 entries. A new
// notice must be placed between these two values and get its entry at the same position.
static_assert(std::size(notices) == STAlertFrame::BossReward - STAlertFrame::ShopNotice);

// The names in the layout count from 1: index 0 gives "STLvlUpCanvas.field1".
std::string slotName(size_t i) { return formatText("STLvlUpCanvas.field%d", int(i) + 1); }
std::string fieldName(const SandTableField& field) { return GetTextInfo(uint32_t(field.building()->NameId)); }

}  // namespace

// --- Opening

void STAlertFrame::open(E_STAlertFrameTab tab) {
    // Must be set before the window opens or updates, because `_initData` chooses the view by it.
    m_tab = tab;
    openOrUpdate();
}

void STAlertFrame::ShowFieldInfo(int cell) {
    m_cell = cell;
    // `level` is null for a field without level data. The view reads its yield from there, so the
    // window isn't opened then.
    if (field() && field()->level()) open(FieldInfo);
}

void STAlertFrame::ShowUpgradeInfo(int cell) {
    m_cell = cell;
    if (field() && field()->level() && field()->nextLevel()) open(FieldUpgrade);
}

void STAlertFrame::ShowAdvancedEventTrigger(uint8_t kinds) {
    using Found = MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER;
    // The order decides which notice wins: chest, then shop, then boss. If the flags for shop and
    // boss are both set, the player sees the shop notice. With none of the three flags, nothing
    // opens.
    if (kinds & Found::Chest)
        open(ChestNotice);
    else if (kinds & Found::Shop)
        open(ShopNotice);
    else if (kinds & Found::Boss)
        open(BossNotice);
}

void STAlertFrame::ShowBossReward(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
    // Keeps a copy, because `showReward` reads the result from the member and not from the
    // caller's message.
    m_result = result;
    open(BossReward);
}

const SandTableField* STAlertFrame::field() const { return GetPuzzlePlayer()->GetField(m_cell); }

void STAlertFrame::Reflash(int cell) {
    // Writes only the texts again; the picture of the field stays. The tab is checked too, since
    // `m_cell` keeps its number while other views are open.
    if (IsShow() && m_tab == FieldInfo && cell == m_cell && field() && field()->level()) showInfo(*field());
}

void STAlertFrame::closeNotice(E_STAlertFrameTab notice) {
    // The check of the tab keeps another view open if the player has moved on from the notice.
    if (IsShow() && m_tab == notice) Close();
}

// --- The window

void STAlertFrame::_initUI() {
    FormBase::_initUI();
    constexpr int overOtherWindows = 101;
    if (layout()) layout()->ZOrder(overOtherWindows);
    onClick("SubMitCanvas", [this] { accept(); });
    // The positions are kept now, because `showRise` and `showReward` move these controls. If they
    // started from the current positions, each opening would shift the places further.
    for (size_t i = 0; i < Places; ++i) {
        m_slots[i] = get(slotName(i));
        m_rewards[i] = get(rewardPlaces[i]);
    }
}

void STAlertFrame::_setText() {
    FormBase::_setText();
    setText("STLvlUpCanvas.tipLabel", TextUncovered);
    setText("InfoCanvs.LvlLabel", Texts::Level);
    for (const char* label : {"InfoCanvs.OutputLabel", "UpgradeCanvs.OutputCanvs.Label"})
        setText(label, Texts::AnHour);
    for (const char* label : {"InfoCanvs.StockLabel", "UpgradeCanvs.StockCanvs.Label"})
        setText(label, Texts::Holds);
    setText("SubMitCanvas.Label", Texts::Ok);
    setText("BossRSCanvas.EventTip", TextFromBoss);
}

void STAlertFrame::_initData() {
    FormBase::_initData();
    // All controls are hidden before any is shown, because views share them. In a single pass,
    // `FieldInfo` would show "FieldCanvs" and the next entry, `FieldUpgrade`, would hide it again.
    for (const auto& [tab, controls] : views)
        for (const std::string& control : controls) show(control, false);
    for (const auto& [tab, controls] : views)
        if (tab == m_tab)
            for (const std::string& control : controls) show(control);
    switch (m_tab) {
        case LevelRise: return showRise();
        case FieldInfo:
        case FieldUpgrade: return showField();
        case ShopNotice:
        case ChestNotice:
        case BossNotice: return showNotice();
        case BossReward: return showReward();
    }
}

void STAlertFrame::showRise() {
    SetTitle("");
    setText("STLvlUpCanvas.lvlLabel", levelText(GetPuzzlePlayer()->level));
    const auto& cells = GetPuzzlePlayer()->revealed();
    // The layout has three places in a row. If there are fewer fields, they are moved to the row's middle.
    const float left = m_slots[0].x(), middle = m_slots[1].x(), right = m_slots[2].x();
    // With places at 100, 200 and 300, one field stands at 200, and two stand at 150 and 250.
    std::vector<float> places{left, middle, right};
    if (cells.size() == 1) places = {middle};
    if (cells.size() == 2) places = {(left + middle) / 2, (middle + right) / 2};
    for (size_t i = 0; i < Places; ++i) {
        D_Control* slot = get(slotName(i));
        slot->setVisible(i < cells.size());
        // Also keeps `places[i]` in range: for one or two fields, the list has just as many
        // entries. Fields after the third are not shown.
        if (i >= cells.size()) continue;
        slot->setPositionX(places[i]);
        constexpr int firstLevel = 1;
        if (const T_STL_PLOT* plot = StaticDB_ST::Instance()->GetSTLPlotInfo(cells[i]))
            showFieldPicture(slot, *plot, firstLevel, FieldSize);
    }
}

void STAlertFrame::showField() {
    // The field may have changed since the window was asked for. `showInfo` and `showUpgrade`
    // dereference the level without a check of their own, so this one must stay.
    if (!field() || !field()->level()) return;
    setText("FieldCanvs.ProName", fieldName(*field()));
    showFieldPicture(get("FieldCanvs.Field"), *field()->plot(), field()->GetLvl(), FieldSize);
    if (m_tab == FieldInfo)
        showInfo(*field());
    else
        showUpgrade(*field());
}

void STAlertFrame::showInfo(const SandTableField& field) {
    const T_STL_BuildLvlInfo& level = *field.level();
    SetTitle(nameAndLevel(fieldName(field), field.GetLvl()));
    setText("InfoCanvs.LvlNum", std::to_string(field.GetLvl()));
    setText("InfoCanvs.OutputNum", std::to_string(level.Resource_Productivity));
    // Shows the stock and its limit: 40 of 200 becomes "40/200".
    setText("InfoCanvs.StockNum", formatText("%d/%u", field.stored(), unsigned(level.Resources_Stored)));
    setText("InfoCanvs.TipLabel", uint32_t(field.building()->TextId));
}

void STAlertFrame::showUpgrade(const SandTableField& field) {
    const T_STL_BuildLvlInfo& now = *field.level();
    // `ShowUpgradeInfo` demands a next level, but an update of the open window may find none. The
    // view then shows the current values alone.
    const T_STL_BuildLvlInfo* next = field.nextLevel();
    const bool hasNext = next != nullptr;
    // Fills one line of the comparison, old value and new value. Without a next level, the new
    // number and the arrow are hidden, so the 0 passed for it is never seen.
    const auto row = [&](const std::string& canvas, int before, int after) {
        setText("UpgradeCanvs." + canvas + ".CurNum", std::to_string(before));
        setText("UpgradeCanvs." + canvas + ".NewNum", std::to_string(after));
        for (const char* part : {".NewNum", ".ArrowImg"}) show("UpgradeCanvs." + canvas + part, hasNext);
    };
    const int level = field.GetLvl(), nextLevel = level + 1;
    row("StarCanvs", level, nextLevel);
    row("OutputCanvs", now.Resource_Productivity, next ? next->Resource_Productivity : 0);
    row("StockCanvs", now.Resources_Stored, next ? next->Resources_Stored : 0);
    show("UpgradeCanvs.StarCanvs.NewImg", hasNext);
    SetTitle(next ? nameAndLevels(fieldName(field), level, nextLevel)
                  : nameAndLevel(fieldName(field), level));
    if (next) showUpgradePrice(get<D_Label>("SubMitCanvas.NumLabel"), *next);
}

void STAlertFrame::showNotice() {
    // `_initData` calls this only for the three notices, which keeps the index in range:
    // `BossNotice` gives 5 - 3 = 2, the last entry.
    const Notice& notice = notices[m_tab - ShopNotice];
    SetTitle(GetTextInfo(Texts::OneMoment));
    setPicture("EventCanvas.EventImg", notice.picture);
    setText("EventCanvas.EventTip", notice.text);
}

void STAlertFrame::showReward() {
    SetTitle(GetTextInfo(TextReward));
    // An item and up to two resources. Places for `Goods` of type 0 stay empty.
    Goods rewards[Places];
    if (m_result.item) rewards[0] = {.type = RewardItem, .id = m_result.item, .amount = m_result.count};
    // Place 0 is kept for the item, so resource 0 goes to place 1. With `resourceCount` 1, the
    // loop runs once; with more than two, the rest is left out.
    for (size_t i = 1; i < Places && i <= m_result.resourceCount; ++i)
        rewards[i] = goodsOf(m_result.resources[i - 1]);
    // Lists the places in use from left to right. The positions below are given out by this list
    // and not by the place's own index: without an item, two resources still get the two places
    // around the middle.
    std::vector<std::string> shown;
    for (size_t i = 0; i < Places; ++i) {
        const std::string& place = rewardPlaces[i];
        const bool hasReward = rewards[i].type != 0;
        show(place, hasReward);
        if (!hasReward) continue;
        showFound(get<D_Canvas>(place + ".Reward"), rewards[i], this);
        setText(place + ".Name", rewardName(rewards[i]));
        shown.push_back(place);
    }
    // One reward gets the middle; two are a little closer to it than the outer places.
    const float left = m_rewards[0].x(), middle = m_rewards[1].x(), right = m_rewards[2].x();
    std::vector<float> places{left, middle, right};
    if (shown.size() == 1) places = {middle};
    // With places at 100, 200 and 300, the two rewards stand at about 133 and 267.
    if (shown.size() == 2) places = {left * 2 / 3 + middle / 3, middle / 3 + right * 2 / 3};
    for (size_t i = 0; i < shown.size(); ++i) get(shown[i])->setPositionX(places[i]);
}

// --- Closing

void STAlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    // Closing the boss notice this way is an answer too: the hero stays where he is. `accept`
    // sends the other answer.
    if (m_tab == BossNotice) NC::Notify(NC::TableBossSeen, StaysHere);
}

void STAlertFrame::_doClose() {
    FormBase::_doClose();
    // The map is told here and not in `accept`, so the fields don't depend on a tap on the button.
    if (m_tab == LevelRise) GetPuzzlePlayer()->PlayUpgradeSTL();
}

void STAlertFrame::accept() {
    // The window goes first, so that a screen opened below doesn't appear while this one is still
    // in use. `m_tab` and `m_cell` keep their values here, and the switch and `upgrade` rely on
    // that.
    Close();
    switch (m_tab) {
        case LevelRise:
        case FieldInfo:
        case BossReward: return;
        case FieldUpgrade: return upgrade();
        case ShopNotice: return Screens::show("ST_EventShopFrame");
        case ChestNotice: return Screens::show("ST_StreasureChestFrame");
        case BossNotice: return NC::Notify(NC::TableBossSeen, GoesToBoss);
    }
}

void STAlertFrame::upgrade() {
    // Looked up again, because the field may have changed since the price was shown.
    const T_STL_BuildLvlInfo* next = field() ? field()->nextLevel() : nullptr;
    if (!next) return;
    // Having exactly the price is enough: with 500 ink and a cost of 500, the request goes out.
    // `showUpgradePrice` colours the number by the same comparison.
    if (GetMainPlayer()->GetRedEssence() < uint32_t(next->cost))
        return say(formatText(GetTextInfo(Texts::NeedMore), GetTextInfo(Texts::RedInk)));
    // A resource field is named by its cell alone. Other fields also need the id of their record,
    // so without a record no request is sent for them.
    if (field()->GetType() == SandTableField::Resource)
        RequestUpgradeSandTableBuilding(m_cell);
    else if (const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(m_cell))
        RequestUpdatePvpField(record->id, m_cell);
    AudioManager::Instance()->PlayEffect(OrderedSound);
}
