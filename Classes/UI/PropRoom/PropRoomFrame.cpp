#include "Classes/UI/PropRoom/PropRoomFrame.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Logic/Town/UsedSpells.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr Color3 Price{255, 224, 128};
enum : uint32_t {
    TextFull = 6,
    TextTitle = 10012,
    TextBottleClosed = 31223,
    TextNeedsLevel = 34016,
    TextHeld = 34017,
    TextDamagePercent = 34021,
    TextDamage = 34022,
    TextHealsPercent = 34023,
    TextHeals = 34024,
    TextAttack = 34025,
    TextLastsSeconds = 34026,
    TextHouseDamagePercent = 34027,
    TextHouseDamage = 34028,
    TextWeakensHealthBy = 34030,
    TextDamageEachSecond = 34031,
    TextWeakensAttackBy = 34032,
    TextAttacksFasterBy = 34033,
    TextBringsBack = 34035,
    TextEffectSeconds = 34036,
    TextInvincible = 34037,
    TextCalls = 34038,
    TextBottles = 34042,
    TextNothingUsed = 34376,
    TextFinishOther = 34614,
    TextTop = 994316
};

// Return the text for a value of a spell, and what the next level adds to it. A factor is shown in percent.
std::string gain(int now, int next) {
    return next != now ? formatText("%d + %d", now, next - now) : std::to_string(now);
}
std::string gain(float now, float next) {
    constexpr float rounding = 0.00001f, leastShown = 0.005f;
    const auto percent = [](float factor) { return percentText(formatText("%0.1f", double(factor * 100))); };
    const float added = next - now + rounding;
    const std::string base = percent(now + rounding);
    return std::abs(added) >= leastShown ? base + " + " + percent(added) : base;
}
template <auto Value>
std::string gainOf(const T_MagicLvlInfo& now, const T_MagicLvlInfo& next) {
    return gain(now.*Value, next.*Value);
}

// The values that a spell's page can show.
struct ShownValue {
    int number;  // the value's number in `T_MagicInfo::Display`
    uint32_t caption;
    std::string (*text)(const T_MagicLvlInfo& now, const T_MagicLvlInfo& next);
};
constexpr ShownValue shownValues[] = {
    {1, TextDamage, gainOf<&T_MagicLvlInfo::FixedAssault>},
    {2, TextDamagePercent, gainOf<&T_MagicLvlInfo::Assault>},
    {3, TextHeals, gainOf<&T_MagicLvlInfo::FixedBlood>},
    {4, TextHealsPercent, gainOf<&T_MagicLvlInfo::RestorationBlood>},
    {5, TextHouseDamage, gainOf<&T_MagicLvlInfo::FixedBuildAssault>},
    {6, TextHouseDamagePercent, gainOf<&T_MagicLvlInfo::BuildAssault>},
    {7, TextInvincible, gainOf<&T_MagicLvlInfo::Invincible>},
    {8, TextAttacksFasterBy, gainOf<&T_MagicLvlInfo::AddSpeed>},
    {9, Texts::WalkingSpeed, gainOf<&T_MagicLvlInfo::AddMove>},
    {10, TextAttack, gainOf<&T_MagicLvlInfo::AddAttack>},
    {11, TextWeakensHealthBy, gainOf<&T_MagicLvlInfo::ReduceBlood>},
    {12, TextLastsSeconds, gainOf<&T_MagicLvlInfo::MagicTime>},
    {13, TextWeakensAttackBy, gainOf<&T_MagicLvlInfo::ReduceAttack>},
    {15, TextBringsBack, gainOf<&T_MagicLvlInfo::ResurrectionNum>},
    {16, TextEffectSeconds, gainOf<&T_MagicLvlInfo::EffectTime>},
    {17, TextDamageEachSecond, gainOf<&T_MagicLvlInfo::DOT>},
    {18, TextCalls, gainOf<&T_MagicLvlInfo::Num>},
};

Spells& spells() { return *playerSpells; }
bool isRefining() { return spells().refining() >= 0; }

// Shows a text with the level of the kitchen that is needed.
void say(uint32_t text, int level) { ::say(formatText(GetTextInfo(text), level)); }
// Shows why something isn't done, and returns false.
bool refuse(const std::string& why) {
    ::say(why);
    return false;
}

const T_MagicInfo* rowOf(int spell) { return magicTables().GetMagicInfo(uint16_t(spell)); }
// Return the table's row for the player's level of a spell, or for the next level; null if there is none.
const T_MagicLvlInfo* levelOf(int spell) {
    return rowOf(spell) ? levelRow(rowOf(spell)->Levels, spells().GetMagicLevel(spell)) : nullptr;
}
const T_MagicLvlInfo* nextLevelOf(int spell) {
    return rowOf(spell) ? levelRow(rowOf(spell)->Levels, spells().GetMagicLevel(spell) + 1) : nullptr;
}
std::string nameOf(int spell) {
    const T_MagicLvlInfo* level = levelOf(spell);
    return level ? GetTextInfo(uint32_t(level->NameID)) : "";
}
bool isHeld(int spell) { return std::ranges::count(spells().held(), spell) > 0; }

// The level of the player's kitchen; 0: he has none.
int kitchenLevel() { return kitchen() ? kitchen()->GetLvl() : 0; }
// How many bottles a kitchen has; 0 for a level that the table lacks.
int bottlesAt(int level) {
    const T_BuildLvlInfo* row = buildingTables().GetBuildLvlInfo(Houses::SpellKitchen, uint8_t(level));
    return row ? row->MaxBuyMagicKind : 0;
}
int bottlesAtHighestLevel() {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(Houses::SpellKitchen);
    return row && !row->Levels.empty() ? row->Levels.back().MaxBuyMagicKind : 0;
}
// Returns the level of the kitchen that opens this bottle; 0 if it is open already. Bottles count from 1.
int opensAt(int bottle) {
    for (int level = 1; bottlesAt(level); ++level)
        if (bottlesAt(level) >= bottle) return level > kitchenLevel() ? level : 0;
    return 0;
}

}  // namespace

// --- The window

void PropRoomFrame::_initUI() {
    FormBase::_initUI();
    find(m_bottles, "CanvasMain.CanvasTop.ListBoxMagic");
    find(m_recipes, "CanvasMain.CanvasMagic.ListBoxMagicInfo");
    find(m_values, "CanvasInfo.CanvsTop.InfoListBox");
    onClick("BackImg", [this] { _showMagicMain(); });
    onClick("CanvasInfo.CanvsTop.CanvasUpgrade.UpgradeBtn", [this] { upgrade(); });
    onClick("CanvasInfo.CanvsTop.CanvasUpgrade.FinishBtn", [this] { finish(); });
}

void PropRoomFrame::_setText() {
    FormBase::_setText();
    setText("CanvasMain.CanvasTop.TipName", TextBottles);
    setText("CanvasInfo.CanvsTop.CanvasUpgrade.TimeLabelTip", Texts::Takes);
}

void PropRoomFrame::Show() {
    if (!kitchen()) return say(whyNoHouse(Houses::SpellKitchen));
    FormBase::Show();
}

void PropRoomFrame::_initData() {
    FormBase::_initData();
    _showMagicMain();
    Refresh();
    spells().RequestMagicInfo();
}

void PropRoomFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    City::refreshBar();
}

void PropRoomFrame::_showMagicMain() {
    m_spell = -1;
    show("CanvasInfo", false);
    show("BackImg", false);
    show("CanvasMain");
    SetTitle(GetTextInfo(TextTitle));
}

void PropRoomFrame::Refresh() {
    if (!IsShow()) return;
    _initMagicList();
    _initCompleteMagic();
    if (m_spell >= 0) _showMagicInfo(m_spell);
}

// --- Bottles

void PropRoomFrame::_initCompleteMagic() {
    const auto& held = spells().held();
    buildInPlace(m_bottles, bottlesAtHighestLevel());
    for (int i = 0; i < m_bottles->Count(); ++i) {
        auto* cell = m_bottles->Data(i)->Find<D_Canvas>("CanvasItem");
        const int spell = size_t(i) < held.size() ? held[size_t(i)] : Spells::NoSpell;
        const bool isFull = spell >= 0;
        const int opensAtLevel = isFull ? 0 : opensAt(i + 1);
        cell->Show("ImgCancel", isFull);
        cell->Show("IconImg", isFull);
        cell->Show("LabelLvl", opensAtLevel > 0);
        cell->SetText("LabelLvl", levelText(opensAtLevel));
        cell->SetPicture("BottleImg", opensAtLevel > 0 ? "ui/res/magic/magic_bottle_lock.png"
                                                       : "ui/res/magic/magic_bottle.png");
        if (!isFull) continue;
        cell->SetPicture("IconImg", rowOf(spell) ? rowOf(spell)->ImageIcon : "");
        cell->Find("ImgCancel")->RemoveAllEvent();
        onTap(cell->Find("ImgCancel"), this, [this, spell] { sell(spell); });
    }
}

void PropRoomFrame::sell(int spell) {
    const T_MagicLvlInfo* level = levelOf(spell);
    if (level && int64_t(player().GetMoney()) + level->Gold > player().GetMaxMoney())
        return AlertFrame::Instance()->Show(AlertSellSpell, {spell}, this);
    spells().SoldMagicProps(spell);
}

// --- Recipes

void PropRoomFrame::_initMagicList() {
    std::vector<int> recipes;  // ids of spells, first the spell that is being refined
    const int refining = spells().refining();
    if (isRefining() && rowOf(refining)) recipes.push_back(refining);
    for (const auto& [id, row] : magicTables().magics())
        if (!row->Hide && id != refining) recipes.push_back(id);
    buildInPlace(m_recipes, int(recipes.size()));
    for (int i = 0; i < m_recipes->Count(); ++i) {
        const int spell = recipes[size_t(i)];
        const T_MagicInfo& row = *rowOf(spell);
        const T_MagicLvlInfo* level = levelOf(spell);
        if (!level) continue;
        auto* cell = m_recipes->Data(i)->Find<D_Canvas>("CanvasItem");
        const bool locked = kitchenLevel() < row.BuildLevel;
        cell->setTag(spell);  // `Update` finds the spell by this tag
        cell->SetText("Name", uint32_t(level->NameID));
        cell->SetPicture("IconImg", row.ImageIcon);
        cell->Find<D_Image>("IconImg")->SetGray(locked);
        cell->Show("LabelMsg", locked);
        cell->SetText("LabelMsg", formatText(GetTextInfo(TextNeedsLevel), row.BuildLevel));
        cell->Show("LvlNum", !locked);
        cell->SetText("LvlNum", levelTextApart(spells().GetMagicLevel(spell)));
        cell->Show("CanvasProduce", !locked && spell != refining);
        cell->SetText("CanvasProduce.PayNumLabel", std::to_string(level->Gold));
        cell->Find<D_Label>("CanvasProduce.PayNumLabel")
            ->SetColor(player().GetMoney() < level->Gold ? Red : Price);
        cell->Show("LabelTime", spell == refining);
        cell->SetPicture("LvlUpImg",
                         locked || !nextLevelOf(spell) ? "ui/res/btn_info.png" : "ui/res/btn_upgrade.png");
        cell->RemoveAllEvent();
        onTap(cell, this, [this, spell] { buy(spell); });
        cell->Find("LvlUpImg")->RemoveAllEvent();
        onTap(cell->Find("LvlUpImg"), this, [this, spell] { _showMagicInfo(spell); });
    }
    Update();
}

void PropRoomFrame::buy(int spell) {
    const T_MagicInfo* row = rowOf(spell);
    const T_MagicLvlInfo* level = levelOf(spell);
    if (!row || !level) return;
    const int bottle = int(spells().held().size()) + 1;
    if (bottle > bottlesAtHighestLevel()) return say(TextFull);
    if (const int needed = opensAt(bottle)) return say(TextBottleClosed, needed);
    if (kitchenLevel() < row->BuildLevel) return say(TextNeedsLevel, row->BuildLevel);
    if (isHeld(spell)) return say(TextHeld);
    PayAlertFrame::Instance()->DoPay(PayMoney, level->Gold, PaySpells, {spell}, this);
}

// --- The page of a recipe

void PropRoomFrame::_showMagicInfo(int spell) {
    const T_MagicInfo* row = rowOf(spell);
    const T_MagicLvlInfo *now = levelOf(spell), *next = nextLevelOf(spell);
    if (!row || !now) return;
    m_spell = spell;
    const int level = spells().GetMagicLevel(spell);
    SetTitle(next ? nameAndLevels(nameOf(spell), level, level + 1) : nameAndLevel(nameOf(spell), level));
    auto* top = get<D_Canvas>("CanvasInfo.CanvsTop");
    top->SetText("LabelName", nameOf(spell));
    top->SetText("LabelLvl", levelTextApart(level));
    top->SetPicture("CanvasItem.IconImg", row->ImageIcon);
    showValues(*row, *now, next ? *next : *now);
    setText("CanvasInfo.ContentCanvs.ContentLabel", uint32_t(now->TextId));
    showRefining(*row, *now);
    show("CanvasInfo");
    show("BackImg");
    show("CanvasMain", false);
    Update();
}

void PropRoomFrame::showValues(const T_MagicInfo& row, const T_MagicLvlInfo& now,
                               const T_MagicLvlInfo& next) {
    m_values->RemoveAll();
    for (int32_t number : row.Display)
        for (const ShownValue& value : shownValues)
            if (value.number == number) addValueRow(m_values, value.caption, value.text(now, next));
}

void PropRoomFrame::showRefining(const T_MagicInfo& row, const T_MagicLvlInfo& now) {
    auto* canvas = get<D_Canvas>("CanvasInfo.CanvsTop.CanvasUpgrade");
    const bool isHighest = !nextLevelOf(m_spell), isBeingRefined = spells().refining() == m_spell;
    const bool canBeRefined =
        !isBeingRefined && !isHighest && now.UpgradeTime > 0 && kitchenLevel() >= row.BuildLevel;
    canvas->Show("UpgradeBtn", canBeRefined);
    // Only one spell can be refined at a time. While another spell is being refined, a tap offers to finish
    // that spell.
    canvas->Find<D_Image>("UpgradeBtn.ImgBkg")->SetGray(isRefining());
    canvas->Show("FinishBtn", isBeingRefined);
    canvas->Show("TimeLabelTip", canBeRefined || isBeingRefined);
    canvas->Show("TimeLabel", canBeRefined || isBeingRefined || isHighest);
    canvas->SetText("TimeLabel",
                    isHighest ? GetTextInfo(TextTop) : FormateTime(now.UpgradeTime, FormateSeconds));
    canvas->SetText("UpgradeBtn.NumLabel", std::to_string(now.UpgradeGold));
    canvas->Find<D_Label>("UpgradeBtn.NumLabel")
        ->SetColor(enoughColor(player().GetMoney() >= now.UpgradeGold));
}

void PropRoomFrame::upgrade() {
    const T_MagicLvlInfo* level = levelOf(m_spell);
    if (!level) return;
    if (isRefining()) return finish();
    if (kitchenLevel() < level->UpgradeBuildLevel) return say(TextNeedsLevel, level->UpgradeBuildLevel);
    PayAlertFrame::Instance()->DoPay(PayMoney, level->UpgradeGold, PayUpgradeSpell, {m_spell}, this);
}

void PropRoomFrame::finish() {
    if (!isRefining()) return;
    const bool isOwnPageOpen = spells().refining() == m_spell;
    PayAlertFrame::Instance()->DoPay(PayCredits, Player::TimeExchange(int(spells().refiningTime())),
                                     PayFinishSpellUpgrade, {isOwnPageOpen}, this);
}

void PropRoomFrame::Update() {
    if (!IsShow() || !isRefining()) return;
    const int refining = spells().refining();
    const int seconds = int(spells().refiningTime()), price = Player::TimeExchange(seconds);
    const std::string time = FormateTime(seconds, FormateSeconds);
    if (m_spell == refining) {
        setText("CanvasInfo.CanvsTop.CanvasUpgrade.TimeLabel", time);
        setText("CanvasInfo.CanvsTop.CanvasUpgrade.FinishBtn.NumLabel",
                price ? std::to_string(price) : GetTextInfo(Texts::Free));
    }
    for (int i = 0; i < m_recipes->Count(); ++i)
        if (auto* cell = m_recipes->Data(i)->Find<D_Canvas>("CanvasItem"); cell->getTag() == refining)
            cell->SetText("LabelTime", time);
}

// --- The spells used last

bool PropRoomFrame::FastMagicSupply() {
    if (usedSpells->kinds.empty()) return refuse(GetTextInfo(TextNothingUsed));
    if (!kitchen()) return refuse(whyNoHouse(Houses::SpellKitchen));
    const int freeBottles = bottlesAt(kitchenLevel()) - int(spells().held().size());
    if (freeBottles <= 0) return refuse(GetTextInfo(TextFull));
    std::vector<int64_t> missing;
    int price = 0;
    for (int spell : usedSpells->kinds) {
        if (int(missing.size()) >= freeBottles) break;
        if (isHeld(spell) || !levelOf(spell)) continue;
        missing.push_back(spell);
        price += levelOf(spell)->Gold;
    }
    if (price <= 0) return refuse(GetTextInfo(TextNothingUsed));
    PayAlertFrame::Instance()->DoPay(PayMoney, price, PayMissingSpells, missing, nullptr);
    return true;
}

// --- Payments

namespace {

void cook(const PaidArgs& kinds) {
    for (size_t i = 0; i < kinds.size(); ++i) spells().BuyMagicProps(int(kinds[i]));
}

PaidQuestion askMissingSpells(const PaidArgs& kinds) {
    std::string names;
    for (size_t i = 0; i < kinds.size(); ++i) names += (i ? ", " : "") + nameOf(int(kinds[i]));
    return formatText(GetTextInfo(Texts::OnlyName), " " + names + " ");
}

// Returns a question that names the spell that is being refined. If its own page is open, returns none: the
// general question is enough.
PaidQuestion askFinishRefining(bool isOwnPageOpen) {
    if (isOwnPageOpen || !isRefining()) return {};
    return formatText(GetTextInfo(TextFinishOther), nameOf(spells().refining()));
}

}  // namespace

void InstallPropRoomScreen() {
    Screens::add("PropRoomFrame", [] { return PropRoomFrame::Instance(); });
    TownNews::spellsChanged.listen([] { PropRoomFrame::Instance()->Refresh(); });
    TownNews::spellsTicked.listen([](float) { PropRoomFrame::Instance()->Update(); });
    Shortcuts::on("PropRoomFrame::FastMagicSupply",
                  [](const ScreenTarget&) { return PropRoomFrame::FastMagicSupply(); });
    PaidActions::on(PaySpells, cook);
    PaidActions::on(PayMissingSpells, {.run = cook, .question = askMissingSpells});
    PaidActions::on(PayUpgradeSpell, [](int spell) { spells().UpgradeMagic(spell); });
    PaidActions::on(PayFinishSpellUpgrade, {.run = [](const PaidArgs&) { spells().SpeedUpgradeMagic(); },
                                            .question = askFinishRefining});
}
