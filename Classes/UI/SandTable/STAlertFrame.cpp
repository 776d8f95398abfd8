#include "Classes/UI/SandTable/STAlertFrame.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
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

// The controls that each view shows, by E_STAlertFrameTab; those of other views are hidden.
const std::vector<std::string> parts[] = {
    {"STLvlUpCanvas", "SubMitCanvas.Label"},
    {"FieldCanvs", "InfoCanvs", "SubMitCanvas.Label"},
    {"FieldCanvs", "UpgradeCanvs", "SubMitCanvas.Pill", "SubMitCanvas.NumLabel", "SubMitCanvas.ProduceImage"},
    {"EventCanvas", "SubMitCanvas.Label"},
    {"EventCanvas", "SubMitCanvas.Label"},
    {"EventCanvas", "SubMitCanvas.Label"},
    {"BossRSCanvas", "SubMitCanvas.Label"},
};

static_assert(std::size(parts) == STAlertFrame::BossReward + 1);

struct Notice {
    const char* picture;
    uint32_t text;
};
// The notices of the views from `ShopNotice` to `BossNotice`, in this order.
constexpr Notice notices[] = {{"ui/res/main/build.png", TextPedlarOnMap},
                              {"ui/res/defensivebattle/chest.png", TextChestsInSand},
                              {"ui/res/smain/boss_tip.png", TextBossOnMap}};
static_assert(std::size(notices) == STAlertFrame::BossReward - STAlertFrame::ShopNotice);

std::string fieldName(const SandTableField& field) { return GetTextInfo(uint32_t(field.building()->NameId)); }

}  // namespace

// --- Opening

void STAlertFrame::open(E_STAlertFrameTab tab) {
    m_tab = tab;
    openOrUpdate();
}

void STAlertFrame::ShowFieldInfo(int cell) {
    m_cell = cell;
    if (field() && field()->level()) open(FieldInfo);
}

void STAlertFrame::ShowUpgradeInfo(int cell) {
    m_cell = cell;
    if (field() && field()->level() && field()->nextLevel()) open(FieldUpgrade);
}

void STAlertFrame::ShowAdvancedEventTrigger(uint8_t kinds) {
    using Found = MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER;
    if (kinds & Found::Chest)
        open(ChestNotice);
    else if (kinds & Found::Shop)
        open(ShopNotice);
    else if (kinds & Found::Boss)
        open(BossNotice);
}

void STAlertFrame::ShowBossReward(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
    m_result = result;
    open(BossReward);
}

const SandTableField* STAlertFrame::field() const { return GetPuzzlePlayer()->GetField(m_cell); }

void STAlertFrame::Reflash(int cell) {
    if (IsShow() && m_tab == FieldInfo && cell == m_cell && field() && field()->level()) showInfo(*field());
}

void STAlertFrame::closeNotice(E_STAlertFrameTab notice) {
    if (IsShow() && m_tab == notice) Close();
}

// --- The window

void STAlertFrame::_initUI() {
    FormBase::_initUI();
    constexpr int overOtherWindows = 101;
    if (layout()) layout()->ZOrder(overOtherWindows);
    onClick("SubMitCanvas", [this] { accept(); });
    constexpr const char* rewards[] = {"ItemCanvas", "ResCanvas1", "ResCanvas2"};
    for (int i = 0; i < 3; ++i) {
        m_slots[i] = get(formatText("STLvlUpCanvas.field%d", i + 1));
        m_rewards[i] = get(std::string("BossRSCanvas.") + rewards[i]);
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
    for (const auto& view : parts)
        for (const std::string& part : view) show(part, false);
    for (const std::string& part : parts[m_tab]) show(part);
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

// Centres up to three uncovered fields.
void STAlertFrame::showRise() {
    SetTitle("");
    setText("STLvlUpCanvas.lvlLabel", levelText(GetPuzzlePlayer()->level));
    const auto& cells = GetPuzzlePlayer()->revealed();
    const size_t count = std::min<size_t>(cells.size(), 3);
    for (size_t i = 0; i < 3; ++i) {
        D_Control* slot = get(formatText("STLvlUpCanvas.field%d", int(i) + 1));
        slot->setVisible(i < count);
        if (i >= count) continue;
        const float own = m_slots[i].x(), next = m_slots[std::min<size_t>(i + 1, 2)].x();
        slot->setPositionX(count == 1 ? m_slots[1].x() : count == 2 ? (own + next) / 2 : own);
        if (const T_STL_PLOT* plot = StaticDB_ST::Instance()->GetSTLPlotInfo(cells[i]))
            showFieldPicture(slot, *plot, 1, FieldSize);
    }
}

void STAlertFrame::showField() {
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
    setText("InfoCanvs.StockNum", formatText("%d/%u", field.stored(), unsigned(level.Resources_Stored)));
    setText("InfoCanvs.TipLabel", uint32_t(field.building()->TextId));
}

void STAlertFrame::showUpgrade(const SandTableField& field) {
    const T_STL_BuildLvlInfo& now = *field.level();
    const T_STL_BuildLvlInfo* next = field.nextLevel();
    const auto row = [&](const std::string& canvas, int before, int after) {
        setText("UpgradeCanvs." + canvas + ".CurNum", std::to_string(before));
        setText("UpgradeCanvs." + canvas + ".NewNum", std::to_string(after));
        for (const char* part : {".NewNum", ".ArrowImg"}) show("UpgradeCanvs." + canvas + part, next);
    };
    row("StarCanvs", field.GetLvl(), field.GetLvl() + 1);
    row("OutputCanvs", now.Resource_Productivity, next ? next->Resource_Productivity : 0);
    row("StockCanvs", now.Resources_Stored, next ? next->Resources_Stored : 0);
    show("UpgradeCanvs.StarCanvs.NewImg", next);
    SetTitle(next ? nameAndLevels(fieldName(field), field.GetLvl(), field.GetLvl() + 1)
                  : nameAndLevel(fieldName(field), field.GetLvl()));
    if (!next) return;
    auto* price = get<D_Label>("SubMitCanvas.NumLabel");
    price->SetText(amountText(next->cost));
    price->SetColor(GetMainPlayer()->GetRedEssence() < uint32_t(next->cost) ? Red : White);
}

void STAlertFrame::showNotice() {
    const Notice& notice = notices[m_tab - ShopNotice];
    SetTitle(GetTextInfo(Texts::OneMoment));
    setPicture("EventCanvas.EventImg", notice.picture);
    setText("EventCanvas.EventTip", notice.text);
}

void STAlertFrame::showReward() {
    SetTitle(GetTextInfo(TextReward));
    std::vector<std::string> shown;
    const auto reward = [&](const char* canvas, const Goods& goods) {
        const std::string path = std::string("BossRSCanvas.") + canvas;
        show(path, goods.type != 0);
        if (!goods.type) return;
        showFound(get<D_Canvas>(path + ".Reward"), goods, this);
        setText(path + ".Name", rewardName(goods));
        shown.push_back(path);
    };
    reward("ItemCanvas", {m_result.item ? RewardItem : 0, m_result.item, m_result.count});
    for (size_t i = 0; i < 2; ++i)
        reward(i ? "ResCanvas2" : "ResCanvas1",
               i < m_result.resourceCount ? goodsOf(m_result.resources[i]) : Goods());
    // The layout has three places in a row. One reward gets the middle; two are a little closer to it than
    // the outer places.
    const float left = m_rewards[0].x(), middle = m_rewards[1].x(), right = m_rewards[2].x();
    std::vector<float> places{left, middle, right};
    if (shown.size() == 1) places = {middle};
    if (shown.size() == 2) places = {left * 2 / 3 + middle / 3, middle / 3 + right * 2 / 3};
    for (size_t i = 0; i < shown.size(); ++i) get(shown[i])->setPositionX(places[i]);
}

// --- Closing

void STAlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    if (m_tab == BossNotice) NC::Notify(NC::TableBossSeen, false);
}

void STAlertFrame::_doClose() {
    FormBase::_doClose();
    if (m_tab == LevelRise) GetPuzzlePlayer()->PlayUpgradeSTL();
}

void STAlertFrame::accept() {
    Close();
    switch (m_tab) {
        case LevelRise:
        case FieldInfo:
        case BossReward: return;
        case FieldUpgrade: return upgrade();
        case ShopNotice: return Screens::show("ST_EventShopFrame");
        case ChestNotice: return Screens::show("ST_StreasureChestFrame");
        case BossNotice: return NC::Notify(NC::TableBossSeen, true);
    }
}

void STAlertFrame::upgrade() {
    const T_STL_BuildLvlInfo* next = field() ? field()->nextLevel() : nullptr;
    if (!next) return;
    if (GetMainPlayer()->GetRedEssence() < uint32_t(next->cost))
        return say(formatText(GetTextInfo(Texts::NeedMore), GetTextInfo(Texts::RedInk)));
    if (field()->GetType() == SandTableField::Resource)
        RequestUpgradeSandTableBuilding(m_cell);
    else if (const auto* record = GetPuzzlePlayer()->GetSandTablePvpFieldById(m_cell))
        RequestUpdatePvpField(record->id, m_cell);
    AudioManager::Instance()->PlayEffect(OrderedSound);
}
