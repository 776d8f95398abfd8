#include "Classes/UI/Barracks/SoldierPage.h"

#include "Classes/Battle/kernel/ParaManager.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/Soldiers.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int ArmourClasses = 5;
enum : uint32_t {
    TextAttackTypes = 60100,
    TextDefenceTypes = 60105,
    TextRatios = 60110,
    TextFavourites = 60121,
    TextTargets = 60130,
    TextAttackPop = 60134,
    TextDefencePop = 60135,
    TextRows = 60204,
    TextRatio = 60209,
};

int hitPercent(int attack, int armour) {
    return int(ParaManager::Instance()->GetAttackRatio(attack, armour) * 100.0);
}

}  // namespace

void SoldierPage::attach(BaseFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("CanvasInfo");
    m_hint = frame->get<D_Canvas>("CanvasPop");
    m_rows = m_page->Find<D_ListBox>("InfoCanvsRight_Buttom.DefenseListBox");
    const auto tap = [this](const std::string& image, auto&& text) {
        D_Control* control = m_page->Find(image);
        onTap(
            control, m_frame,
            [this, control, text] {
                if (m_kind) hint(control, text(*m_kind));
            },
            Silent);
    };
    onTap(
        m_page, frame, [this] { hideHint(); }, Silent);
    tap("CanvasLeft.ImageAttackType", [](const T_SoldierInfo& kind) {
        return formatText(GetTextInfo(TextAttackPop), GetTextInfo(TextAttackTypes + kind.Attack_Type));
    });
    tap("CanvasLeft.ImageDenfenseType", [](const T_SoldierInfo& kind) {
        return formatText(GetTextInfo(TextDefencePop), GetTextInfo(TextDefenceTypes + kind.Defense_Type));
    });
    for (int i = 1; i <= ArmourClasses; ++i) {
        const std::string image = formatText("CanvasAttackRatio.ImageAttackRatio_%d", i);
        m_page->Find(image)->setTag(i);
        tap(image, [i](const T_SoldierInfo& kind) {
            return formatText(GetTextInfo(TextRatios + uint32_t(i)), hitPercent(kind.Attack_Type, i));
        });
    }
}

void SoldierPage::setText() { m_page->SetText("CanvasAttackRatio.NameLabel", TextRatio); }

void SoldierPage::hide() {
    m_page->setVisible(false);
    hideHint();
}
void SoldierPage::hideHint() { m_hint->setVisible(false); }
void SoldierPage::addRow(uint32_t name, const std::string& value) { addValueRow(m_rows, name, value); }

bool SoldierPage::show(int soldier, const T_SoldierLvlInfo* next) {
    const T_SoldierInfo* kind = m_kind = soldierKind(soldier);
    const T_SoldierLvlInfo* level = soldierLevel(soldier);
    m_rows->RemoveAll();
    hideHint();
    m_page->setVisible(true);
    if (!kind || !level) return false;
    auto* left = m_page->Find<D_Canvas>("CanvasLeft");
    left->SetPicture("InfoImage", kind->Icon);
    PlayBreathingAnim(left->Find("InfoImage"));
    left->SetText("NameLabel", soldierName(soldier));
    showNumbers(*level, next);
    const std::string rows[] = {GetTextInfo(TextFavourites + kind->Attack_Favorite),
                                GetTextInfo(TextTargets + kind->Attack_Target), std::to_string(kind->Space),
                                secondsText(level->BuildTime), std::to_string(kind->Move_Speed)};
    for (uint32_t i = 0; i < std::size(rows); ++i) addRow(TextRows + i, rows[i]);
    const auto type = [&](const char* control, const char* picture, int value) {
        left->SetPicture(control, formatText(picture, value));
        left->Find(control)->setTag(value);
    };
    type("ImageAttackType", "ui/res/soldier/attack_type_%d.png", kind->Attack_Type);
    type("ImageDenfenseType", "ui/res/soldier/denfense_type_%d.png", kind->Defense_Type);
    showRatios();
    return true;
}

void SoldierPage::showNumbers(const T_SoldierLvlInfo& level, const T_SoldierLvlInfo* next) {
    struct Number {
        const char *label, *gain;
        int now, then;
    };
    const Number numbers[] = {
        {"AtkNumLabel", "AtkAddLabel", level.Attack, next ? next->Attack : 0},
        {"HpNumLabel", "HpAddLabel", level.HP, next ? next->HP : 0},
        {"CrystalNumLabel", "CrystalAddLabel", level.BuildCrystal, next ? next->BuildCrystal : 0}};
    auto* page = m_page->Find<D_Canvas>("CanvasLeft.AtrCanvs.AtrCanvs_1");
    for (const Number& number : numbers) {
        page->SetText(number.label, std::to_string(number.now));
        page->SetText(number.gain, next ? formatText("+ %d", number.then - number.now) : "");
    }
}

void SoldierPage::showRatios() {
    constexpr int even = 100;
    auto* ratios = m_page->Find<D_Canvas>("CanvasAttackRatio");
    for (int armour = 1; armour <= ArmourClasses; ++armour) {
        const int percent = hitPercent(m_kind->Attack_Type, armour);
        auto* label = ratios->Find<D_Label>(formatText("Percent_%d", armour));
        label->SetText(formatText("%d%%", percent));
        label->SetColor(percent > even ? Green : enoughColor(percent == even));
    }
}

void SoldierPage::hint(D_Control* over, const std::string& text) {
    AudioManager::Instance()->PlayEffect(Tap);
    m_hint->SetText("Label", text);
    popOver(m_hint, over);
}
