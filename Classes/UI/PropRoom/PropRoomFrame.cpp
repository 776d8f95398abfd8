#include "Classes/UI/PropRoom/PropRoomFrame.h"

#include <algorithm>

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
    TextCalls = 34038,
    TextBottles = 34042,
    TextNothingUsed = 34376,
    TextFinishOther = 34614,
    TextTop = 994316
};

// The values that a recipe can show. `T_MagicInfo::Display` lists them by `type`.
struct Value {
    int type;
    uint32_t caption;
    int32_t T_MagicLvlInfo::*whole;
    float T_MagicLvlInfo::*part;  // a factor, shown in percent
};
constexpr Value values[] = {
    {1, TextDamage, &T_MagicLvlInfo::FixedAssault, nullptr},
    {2, TextDamagePercent, nullptr, &T_MagicLvlInfo::Assault},
    {3, TextHeals, &T_MagicLvlInfo::FixedBlood, nullptr},
    {4, TextHealsPercent, nullptr, &T_MagicLvlInfo::RestorationBlood},
    {5, TextHouseDamage, &T_MagicLvlInfo::FixedBuildAssault, nullptr},
    {6, TextHouseDamagePercent, nullptr, &T_MagicLvlInfo::BuildAssault},
    {8, TextAttacksFasterBy, nullptr, &T_MagicLvlInfo::AddSpeed},
    {9, Texts::WalkingSpeed, nullptr, &T_MagicLvlInfo::AddMove},
    {10, TextAttack, nullptr, &T_MagicLvlInfo::AddAttack},
    {11, TextWeakensHealthBy, nullptr, &T_MagicLvlInfo::ReduceBlood},
    {12, TextLastsSeconds, &T_MagicLvlInfo::MagicTime, nullptr},
    {13, TextWeakensAttackBy, nullptr, &T_MagicLvlInfo::ReduceAttack},
    {15, TextBringsBack, &T_MagicLvlInfo::ResurrectionNum, nullptr},
    {16, TextEffectSeconds, &T_MagicLvlInfo::EffectTime, nullptr},
    {17, TextDamageEachSecond, nullptr, &T_MagicLvlInfo::DOT},
    {18, TextCalls, &T_MagicLvlInfo::Num, nullptr},
};
constexpr int Invincible = 7;
constexpr uint32_t TextInvincible = 34037;

Spells& spells() { return *playerSpells; }
void say(uint32_t text, int level) { ::say(formatText(GetTextInfo(text), level)); }
// Shows why something isn't done, and returns false.
bool refuse(const std::string& why) {
    ::say(why);
    return false;
}

const T_MagicInfo* rowOf(int spell) { return magicTables().GetMagicInfo(uint16_t(spell)); }
const T_MagicLvlInfo* levelOf(int spell, int higher = 0) {
    const T_MagicInfo* row = rowOf(spell);
    const int index = spells().GetMagicLevel(spell) - 1 + higher;
    return row && index >= 0 && size_t(index) < row->Levels.size() ? &row->Levels[size_t(index)] : nullptr;
}
std::string nameOf(int spell) {
    const T_MagicLvlInfo* level = levelOf(spell);
    return level ? GetTextInfo(uint32_t(level->NameID)) : "";
}
bool isHeld(int spell) { return std::ranges::count(spells().held(), spell); }

int kitchenLevel() { return kitchen() ? kitchen()->GetLvl() : 0; }
int bottlesAt(int level) {
    const T_BuildLvlInfo* row = buildingTables().GetBuildLvlInfo(Houses::SpellKitchen, uint8_t(level));
    return row ? row->MaxBuyMagicKind : 0;
}
int allBottles() {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(Houses::SpellKitchen);
    return row && !row->Levels.empty() ? row->Levels.back().MaxBuyMagicKind : 0;
}
// Returns the level of the kitchen that opens this bottle; 0 if it is open already.
int opensAt(int bottle) {
    for (int level = 1; bottlesAt(level); ++level)
        if (bottlesAt(level) >= bottle) return level > kitchenLevel() ? level : 0;
    return 0;
}

// Return the text for a value and what the next level adds to it.
std::string gain(int now, int then) {
    return then != now ? formatText("%d + %d", now, then - now) : std::to_string(now);
}
std::string gainInPercent(float now, float then) {
    constexpr float rounding = 0.00001f;
    const float more = then - now + rounding;
    const std::string base = percentText(formatText("%0.1f", double((now + rounding) * 100)));
    return std::abs(more) + 0.005f >= 0.01f
               ? base + " + " + percentText(formatText("%0.1f", double(more * 100)))
               : base;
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
    buildInPlace(m_bottles, allBottles());
    for (int i = 0; i < m_bottles->Count(); ++i) {
        auto* cell = m_bottles->Data(i)->Find<D_Canvas>("CanvasItem");
        const int spell = size_t(i) < held.size() ? held[size_t(i)] : -1,
                  opens = spell < 0 ? opensAt(i + 1) : 0;
        cell->Show("ImgCancel", spell >= 0);
        cell->Show("IconImg", spell >= 0);
        cell->Show("LabelLvl", opens);
        cell->SetText("LabelLvl", levelText(opens));
        cell->SetPicture("BottleImg",
                         opens ? "ui/res/magic/magic_bottle_lock.png" : "ui/res/magic/magic_bottle.png");
        if (spell < 0) continue;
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
    std::vector<int> kinds;
    const int refining = spells().refining();
    if (refining >= 0 && rowOf(refining)) kinds.push_back(refining);
    for (const auto& [id, row] : magicTables().magics())
        if (!row->Hide && id != refining) kinds.push_back(id);
    buildInPlace(m_recipes, int(kinds.size()));
    for (int i = 0; i < m_recipes->Count(); ++i) {
        const int spell = kinds[size_t(i)];
        const T_MagicInfo& row = *rowOf(spell);
        const T_MagicLvlInfo* level = levelOf(spell);
        if (!level) continue;
        auto* cell = m_recipes->Data(i)->Find<D_Canvas>("CanvasItem");
        const bool locked = kitchenLevel() < row.BuildLevel;
        cell->setTag(spell);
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
                         locked || !levelOf(spell, 1) ? "ui/res/btn_info.png" : "ui/res/btn_upgrade.png");
        cell->RemoveAllEvent();
        onTap(cell, this, [this, spell] { buy(spell); });
        cell->Find("LvlUpImg")->RemoveAllEvent();
        onTap(cell->Find("LvlUpImg"), this, [this, spell] { _showMagicInfo(spell); });
    }
    Update(0);
}

void PropRoomFrame::buy(int spell) {
    const T_MagicInfo* row = rowOf(spell);
    const T_MagicLvlInfo* level = levelOf(spell);
    if (!row || !level) return;
    const int next = int(spells().held().size()) + 1;
    if (next > allBottles()) return say(TextFull);
    if (const int opens = opensAt(next)) return say(TextBottleClosed, opens);
    if (kitchenLevel() < row->BuildLevel) return say(TextNeedsLevel, row->BuildLevel);
    if (isHeld(spell)) return say(TextHeld);
    PayAlertFrame::Instance()->DoPay(PayMoney, level->Gold, PaySpells, {spell}, this);
}

// --- The page of a recipe

void PropRoomFrame::_showMagicInfo(int spell) {
    const T_MagicInfo* row = rowOf(spell);
    const T_MagicLvlInfo *now = levelOf(spell), *next = levelOf(spell, 1);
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
    showRefining(*row, *now, !next);
    show("CanvasInfo");
    show("BackImg");
    show("CanvasMain", false);
    Update(0);
}

void PropRoomFrame::showValues(const T_MagicInfo& row, const T_MagicLvlInfo& now,
                               const T_MagicLvlInfo& next) {
    m_values->RemoveAll();
    for (int32_t type : row.Display) {
        if (type == Invincible) addValueRow(m_values, TextInvincible, gain(now.Invincible, next.Invincible));
        for (const Value& value : values)
            if (value.type == type)
                addValueRow(m_values, value.caption,
                            value.whole ? gain(now.*value.whole, next.*value.whole)
                                        : gainInPercent(now.*value.part, next.*value.part));
    }
}

// Shows the button to refine the spell that is shown, or to finish it.
void PropRoomFrame::showRefining(const T_MagicInfo& row, const T_MagicLvlInfo& now, bool isHighest) {
    auto* learn = get<D_Canvas>("CanvasInfo.CanvsTop.CanvasUpgrade");
    const bool refines = spells().refining() == m_spell;
    const bool can = !refines && !isHighest && now.UpgradeTime > 0 && kitchenLevel() >= row.BuildLevel;
    learn->Show("UpgradeBtn", can);
    // Only one spell can be refined at a time. While another spell is being refined, a tap offers to finish
    // that spell.
    learn->Find<D_Image>("UpgradeBtn.ImgBkg")->SetGray(spells().refining() >= 0);
    learn->Show("FinishBtn", refines);
    learn->Show("TimeLabelTip", can || refines);
    learn->Show("TimeLabel", can || refines || isHighest);
    learn->SetText("TimeLabel",
                   isHighest ? GetTextInfo(TextTop) : FormateTime(now.UpgradeTime, FormateSeconds));
    learn->SetText("UpgradeBtn.NumLabel", std::to_string(now.UpgradeGold));
    learn->Find<D_Label>("UpgradeBtn.NumLabel")
        ->SetColor(player().GetMoney() < now.UpgradeGold ? Red : White);
}

void PropRoomFrame::upgrade() {
    const T_MagicLvlInfo* level = levelOf(m_spell);
    if (!level) return;
    if (spells().refining() >= 0) return finish();
    if (kitchenLevel() < level->UpgradeBuildLevel) return say(TextNeedsLevel, level->UpgradeBuildLevel);
    PayAlertFrame::Instance()->DoPay(PayMoney, level->UpgradeGold, PayUpgradeSpell, {m_spell}, this);
}

void PropRoomFrame::finish() {
    const bool shown = spells().refining() == m_spell;
    if (spells().refining() >= 0)
        PayAlertFrame::Instance()->DoPay(PayCredits, Player::TimeExchange(int(spells().refiningTime())),
                                         PayFinishSpellUpgrade, {shown}, this);
}

void PropRoomFrame::Update(float) {
    const int refining = spells().refining();
    if (!IsShow() || refining < 0) return;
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
    const int free = bottlesAt(kitchenLevel()) - int(spells().held().size());
    if (free <= 0) return refuse(GetTextInfo(TextFull));
    std::vector<int64_t> missing;
    int price = 0;
    for (int spell : usedSpells->kinds) {
        if (int(missing.size()) >= free) break;
        if (isHeld(spell) || !levelOf(spell)) continue;
        missing.push_back(spell);
        price += levelOf(spell)->Gold;
    }
    if (price <= 0) return refuse(GetTextInfo(TextNothingUsed));
    PayAlertFrame::Instance()->DoPay(PayMoney, price, PayMissingSpells, missing, nullptr);
    return true;
}

void InstallPropRoomScreen() {
    Screens::add("PropRoomFrame", [] { return PropRoomFrame::Instance(); });
    TownNews::spellsChanged.listen([] { PropRoomFrame::Instance()->Refresh(); });
    TownNews::spellsTicked.listen([](float seconds) { PropRoomFrame::Instance()->Update(seconds); });
    Shortcuts::on("PropRoomFrame::FastMagicSupply",
                  [](const ScreenTarget&) { return PropRoomFrame::FastMagicSupply(); });
    const auto cook = [](const PaidArgs& a) {
        for (size_t i = 0; i < a.size(); ++i) spells().BuyMagicProps(int(a[i]));
    };
    PaidActions::on(PaySpells, cook);
    PaidActions::on(PayMissingSpells, {.run = cook, .question = [](const PaidArgs& a) {
                                           std::string names;
                                           for (size_t i = 0; i < a.size(); ++i)
                                               names += (i ? ", " : "") + nameOf(int(a[i]));
                                           return formatText(GetTextInfo(Texts::OnlyName),
                                                             (" " + names + " ").c_str());
                                       }});
    PaidActions::on(PayUpgradeSpell, [](int spell) { spells().UpgradeMagic(spell); });
    PaidActions::on(PayFinishSpellUpgrade, {.run = [](const PaidArgs&) { spells().SpeedUpgradeMagic(); },
                                            .question = [](const PaidArgs& a) -> PaidQuestion {
                                                // Names the refined spell if the page shows another one.
                                                if (a.size() != 1 || a[0] || spells().refining() < 0)
                                                    return {};
                                                return formatText(GetTextInfo(TextFinishOther),
                                                                  nameOf(spells().refining()));
                                            }});
}
