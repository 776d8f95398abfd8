#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"

#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Runes/PosyCells.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

// `Needed`: how many equal lines make a better one. `Cooling`: tag of a button that is disabled for a moment.
constexpr int InARow = 2, Needed = 4, LineLevels = 4, Cooling = 1;
constexpr float CoolDownSeconds = 2;
enum : uint32_t {
    TextTwoLinesMelt = 34734,
    TextFourLinesRise = 34735,
    TextMakeARune = 34978,
    TextVerseBecomesRune = 34982,
    TextRunesRise = 34983,
    TextTop = 44373,
    TextRunes = 44411,
    TextMeltLines = 44413,
    TextVerseToRune = 44418,
    TextLines = 44421,
    TextHowMany = 44432
};

const std::string lines = "MainCanvs.CanvsTop.";

}  // namespace

const T_EquipmentLvlInfo* nextLevel(const T_EquipmentLvlInfo* row) {
    const T_EquipmentInfo* family = row ? gearTables().GetEquipmentFamily(row->Id) : nullptr;
    return family && row->Lvl < family->Levels.size() ? &family->Levels[row->Lvl] : nullptr;
}

// --- Showing and closing

void ComposeHeroPosyFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"});
    m_tabs.onChoose([this](int tab) { ChangeTab(E_ComposeHeroPosyFrameTab(tab)); });
    onClick("BackImg", [this] { closeToCaller(); });
    m_howMany.attach(this, "PopCanvs_Upgrade", "ShadeBg");
    m_count.init(this, get<D_Canvas>("PopCanvs_Upgrade.CanvasMore"), [this] {
        setText("PopCanvs_Upgrade.OkCanvs.Num", std::to_string(int64_t(m_count.count()) * m_perPiece));
    });
    onClick("PopCanvs_Upgrade.OkCanvs", [this] {
        m_howMany.hide();
        if (m_make) m_make(m_count.count());
    });
    filterBy("MainCanvs.PosyListCanvs.", LineLevels, m_lineLevel, &ComposeHeroPosyFrame::_initPosyItemList);
    onClick(
        lines + "ComposeCanvs", [this] { composeClick(); }, Silent);
    initMelting();
    initRunes();
    initExchange();
}

void ComposeHeroPosyFrame::_setText() {
    FormBase::_setText();
    constexpr uint32_t tabs[] = {TextLines, TextRunes, TextVerseToRune, TextMeltLines};
    for (int i = 0; i < 4; ++i) m_tabs.setText(i, tabs[i]);
    const std::pair<const char*, uint32_t> texts[] = {
        {"MainCanvs.CanvsTop.TipLabel", TextFourLinesRise},
        {"MeltingMainCanvs.CanvsTop.TipLabel", TextTwoLinesMelt},
        {"MeltingMainCanvs.CanvsTop_Exchange.TipLabel", TextVerseBecomesRune},
        {"MeltingMainCanvs.CanvsTop_Exchange.ComposeCanvs.Txt", TextMakeARune},
        {"RuneUpgradeCanvs.CanvsTop.TipLabel", TextRunesRise},
        {"PopCanvs_Upgrade.TitleLabel", Texts::OneMoment},
        {"PopCanvs_Upgrade.Label", TextHowMany},
        {"PopCanvs_Exchange.TitleLabel", Texts::OneMoment},
        {"PopCanvs_Exchange.CanvasMain.OkCanvs.Txt", TextMakeARune}};
    for (auto [label, text] : texts) setText(label, text);
}

void ComposeHeroPosyFrame::ShowFor(const ScreenTarget& target) {
    Show(nullptr);
    ChangeTab(
        E_ComposeHeroPosyFrameTab(std::clamp(target.tab, int(ComposeTabLines), int(ComposeTabMelting))));
}

void ComposeHeroPosyFrame::Show(FormBase* caller) {
    m_caller = caller;
    m_tab = ComposeTabLines;
    IsShow() ? _initData() : FormBase::Show();
}

void ComposeHeroPosyFrame::_initData() {
    FormBase::_initData();
    show("BackImg", m_caller);
    m_lineLevel = m_meltLevel = m_runeLevel = m_exchangeLevel = 0;
    // If the window was closed during `coolDown`, a button is still marked as cooling.
    for (const char* button :
         {"MainCanvs.CanvsTop.ComposeCanvs", "MeltingMainCanvs.CanvsTop.ComposeCanvs",
          "MeltingMainCanvs.CanvsTop_Exchange.ComposeCanvs", "RuneUpgradeCanvs.CanvsTop.UpgradeBtn"})
        get(button)->setTag(0);
    _SetRefresh();
    showTab();
}

void ComposeHeroPosyFrame::_doClose() {
    m_made.stop();
    FormBase::_doClose();
}

void ComposeHeroPosyFrame::itemsChanged() {
    _SetRefresh();
    Refresh();
}

void ComposeHeroPosyFrame::Refresh() {
    if (IsShow()) showTab();
}

void ComposeHeroPosyFrame::ChangeTab(E_ComposeHeroPosyFrameTab tab) {
    if (tab == m_tab || !IsShow()) return;
    m_tab = tab;
    m_made.stop();
    showTab();
}

bool ComposeHeroPosyFrame::takeDirty(E_ComposeHeroPosyFrameTab tab) {
    return std::exchange(m_dirty[tab], false);
}

void ComposeHeroPosyFrame::showTab() {
    m_howMany.hide();
    m_exchangePop.hide();
    m_tabs.select(m_tab);
    const bool exchanges = m_tab == ComposeTabExchange, melts = m_tab == ComposeTabMelting;
    show("MainCanvs", m_tab == ComposeTabLines);
    show("RuneUpgradeCanvs", m_tab == ComposeTabRunes);
    show("MeltingMainCanvs", exchanges || melts);
    show("MeltingMainCanvs.CanvsTop", melts);
    show("MeltingMainCanvs.CanvsTop_Exchange", exchanges);
    const bool fresh = takeDirty(m_tab);
    switch (m_tab) {
        case ComposeTabLines:
            if (fresh) m_line = 0;
            _initPosyItemList();
            return _PosyInitInfo();
        case ComposeTabRunes:
            if (fresh) m_rune = 0;
            _InitRuneUpgradeItemList();
            return _RunesInitInfo();
        case ComposeTabExchange:
            if (fresh) m_exchange = 0;
            _InitMeltingPosyItemList();
            return _ExchangeInitInfo();
        case ComposeTabMelting:
            if (fresh) m_melt = {};
            _InitMeltingPosyItemList();
            return _MeltinginitInfo();
    }
}

// --- What the tabs share

void ComposeHeroPosyFrame::filterBy(const std::string& path, int count, int& level,
                                    void (ComposeHeroPosyFrame::*list)()) {
    for (int i = 0; i <= count; ++i)
        onClick(path + formatText("LvlCanvas_%d", i), [this, i, &level, list] {
            level = i;
            (this->*list)();
        });
}

void ComposeHeroPosyFrame::showFilter(const std::string& path, int count, int level) {
    for (int i = 0; i <= count; ++i) {
        auto* cell = get<D_Canvas>(path + formatText("LvlCanvas_%d", i));
        cell->Show("ImgBkg_Sel", i == level);
        cell->setScale(i == level ? 1.05f : 1);
        cell->SetText("Label", i ? levelTextApart(i) : GetTextInfo(Texts::All));
    }
}

// Shows two items in a row. They are grey if the player has fewer than `enough`; if that is 0, fewer than
// their own `RuneNum`.
void ComposeHeroPosyFrame::fill(D_ListBox* list, const Rows& rows, int enough,
                                void (ComposeHeroPosyFrame::*select)(uint16_t)) {
    buildInPlace(list, (int(rows.size()) + InARow - 1) / InARow);
    for (int i = 0; i < list->Count() * InARow; ++i) {
        auto* cell = list->Data(i / InARow)->Find<D_Canvas>(formatText("ItemCanvas_%d", i % InARow + 1));
        cell->setVisible(size_t(i) < rows.size());
        if (size_t(i) >= rows.size()) continue;
        const T_EquipmentLvlInfo& row = *rows[size_t(i)];
        const int needed = enough ? enough : std::max(row.RuneNum, 1);
        cell->setTag(row.Id);
        showPosy(cell, &row, itemsHeld(row.Id) < needed);
        cell->SetText("NumLabel", std::to_string(itemsHeld(row.Id)));
        cell->RemoveAllEvent();
        onTap(cell, this, [this, select, id = row.Id] { (this->*select)(id); });
    }
}

void ComposeHeroPosyFrame::showLines(const std::string& top, int count, int shown) {
    for (int i = 1; i <= count; ++i) show(top + formatText("LineImg_%d", i), i <= shown);
}

bool ComposeHeroPosyFrame::isCooling(const std::string& button) const {
    return get(button)->getTag() == Cooling;
}

void ComposeHeroPosyFrame::coolDown(const std::string& button, void (ComposeHeroPosyFrame::*redraw)()) {
    D_Control* control = get(button);
    control->setTag(Cooling);
    enable(button, false);
    control->stopActions();
    control->run(
        Sequence::create({Delay::create(CoolDownSeconds), Call::create(bind(this, [this, control, redraw] {
                              control->setTag(0);
                              (this->*redraw)();
                          }))}));
}

void ComposeHeroPosyFrame::askHowMany(int most, int each, std::function<void(int)> make) {
    m_perPiece = each;
    m_make = std::move(make);
    m_howMany.show();
    m_count.setHoldStep(m_tab == ComposeTabRunes ? 11 : 10, 5);
    m_count.start(most);
}

// --- Four lines become a better one

void ComposeHeroPosyFrame::_initPosyItemList() {
    showFilter("MainCanvs.PosyListCanvs.", LineLevels, m_lineLevel);
    std::vector<ItemInfo> items;
    CItemMgr::Instance()->GetItemByTypeID(InscriptionGroup, items);
    Rows rows;
    for (const ItemInfo& item : items) {
        const T_EquipmentLvlInfo* row = item.count ? gearTables().GetEquipmentLvlInfo(item.id) : nullptr;
        if (row && row->Lvl <= LineLevels && (!m_lineLevel || row->Lvl == m_lineLevel)) rows.push_back(row);
    }
    std::stable_sort(rows.begin(), rows.end(), [](const auto* a, const auto* b) {
        return std::pair(itemsHeld(a->Id) < Needed, a->Id) < std::pair(itemsHeld(b->Id) < Needed, b->Id);
    });
    fill(get<D_ListBox>("MainCanvs.PosyListCanvs.ListBoxPosy"), rows, Needed,
         &ComposeHeroPosyFrame::_selPosyItem);
}

void ComposeHeroPosyFrame::_selPosyItem(uint16_t id) {
    m_line = id;
    m_made.stop();
    _PosyInitInfo();
}

const T_EquipmentLvlInfo* ComposeHeroPosyFrame::composed() const {
    return itemsHeld(m_line) < Needed ? nullptr : nextLevel(gearTables().GetEquipmentLvlInfo(m_line));
}

void ComposeHeroPosyFrame::_PosyInitInfo() {
    const T_EquipmentLvlInfo *row = gearTables().GetEquipmentLvlInfo(m_line), *result = composed();
    const int filled = row ? std::min(itemsHeld(m_line), Needed) : 0;
    for (int i = 0; i < Needed; ++i)
        showPosy(get<D_Canvas>(lines + formatText("ItemCanvas_%d", i + 1)), i < filled ? row : nullptr);
    showPosy(get<D_Canvas>(lines + "ItemCanvas_5"), result);
    for (int i = 1; i < Needed; ++i) show(lines + formatText("LineImg_%d", i), i < filled);
    show(lines + "LineImg_4", result);
    if (!isCooling(lines + "ComposeCanvs")) enable(lines + "ComposeCanvs", result);
    auto* price = get<D_Label>(lines + "ComposeCanvs.NumLabel");
    price->SetText(std::to_string(result ? result->Essence : 0));
    price->SetColor(result && int64_t(GetMainPlayer()->GetRedEssence()) < result->Essence ? Red : White);
}

// Returns how many lines can be made from the player's lines and ink, and fit into the bag. If none, `tell`
// shows why.
int ComposeHeroPosyFrame::_ReflashMaxNum_PosyUpgrade(bool tell) const {
    const auto refuse = [=](uint32_t why) { return tell ? say(why) : void(), 0; };
    const T_EquipmentLvlInfo* result = composed();
    if (!result) return refuse(TextTop);
    int most = itemsHeld(m_line) / Needed;
    if (result->Essence > 0)
        most = std::min(most, int(GetMainPlayer()->GetRedEssence() / uint32_t(result->Essence)));
    if (!most) return refuse(Texts::CostsMore);
    if (const T_ItemInfo* item = itemTables().GetItemDBInfo(result->Id))
        most = std::min(most, item->StackNum - itemsHeld(result->Id));
    return most > 0 ? most : refuse(Texts::NoRoomForBetter);
}

void ComposeHeroPosyFrame::composeClick() {
    m_made.stop();
    AudioManager::Instance()->PlayEffect(WorkSound);
    const int most = _ReflashMaxNum_PosyUpgrade(true);
    const auto make = [this](int count) {
        if (!RequestComposeHeroPosy(m_line, count)) return;
        coolDown(lines + "ComposeCanvs", &ComposeHeroPosyFrame::_PosyInitInfo);
        m_made.play(MadeEffect, get(lines + "ItemCanvas_5"));
    };
    if (most == 1) return make(1);
    if (most > 1) askHowMany(most, composed()->Essence, make);
}
