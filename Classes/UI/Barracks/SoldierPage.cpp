#include "Classes/UI/Barracks/SoldierPage.h"

#include "Classes/Battle/kernel/ParaManager.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/Soldiers.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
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

constexpr int ArmourClasses = 5;  // 1 to 5: class 0, plain clothes, isn't shown
enum : uint32_t {
    // Each of these is the first of several texts. The number of a class, policy, target or row is added to
    // it.
    TextAttackTypes = 60100,
    TextDefenceTypes = 60105,
    TextRatios = 60110,
    TextFavourites = 60121,
    TextTargets = 60130,
    TextRows = 60204,

    TextAttackPop = 60134,
    TextDefencePop = 60135,
    TextRatio = 60209,
    TextLocked = 60504
};

// How much of its damage an attack does to this class of armour.
int hitPercent(int attack, int armour) {
    return int(ParaManager::Instance()->GetAttackRatio(attack, armour) * 100.0);
}

std::string textAbout(uint32_t text, const SoldierDepend& missing) {
    return formatText(GetTextInfo(text), soldierName(missing.id), missing.level);
}

}  // namespace

std::string lockedText(const SoldierDepend& missing) { return textAbout(TextLocked, missing); }
std::string needsText(const SoldierDepend& missing) { return textAbout(Texts::NeedsBuilding, missing); }

void SoldierPage::attach(BaseFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("CanvasInfo");
    m_hint = frame->get<D_Canvas>("CanvasPop");
    m_rows = m_page->Find<D_ListBox>("InfoCanvsRight_Buttom.DefenseListBox");
    // A tap on a picture shows `text` over it, a tap beside the pictures hides the text again.
    const auto explain = [this](const std::string& picture, auto&& text) {
        D_Control* control = m_page->Find(picture);
        onTap(
            control, m_frame,
            [this, control, text] {
                if (m_kind) hint(control, text(*m_kind));
            },
            Silent);
    };
    onTap(
        m_page, frame, [this] { hideHint(); }, Silent);
    explain("CanvasLeft.ImageAttackType", [](const T_SoldierInfo& kind) {
        return formatText(GetTextInfo(TextAttackPop), GetTextInfo(TextAttackTypes + kind.Attack_Type));
    });
    explain("CanvasLeft.ImageDenfenseType", [](const T_SoldierInfo& kind) {
        return formatText(GetTextInfo(TextDefencePop), GetTextInfo(TextDefenceTypes + kind.Defense_Type));
    });
    for (int armour = 1; armour <= ArmourClasses; ++armour)
        explain(formatText("CanvasAttackRatio.ImageAttackRatio_%d", armour),
                [armour](const T_SoldierInfo& kind) {
                    return formatText(GetTextInfo(TextRatios + uint32_t(armour)),
                                      hitPercent(kind.Attack_Type, armour));
                });
}

void SoldierPage::setText() { m_page->SetText("CanvasAttackRatio.NameLabel", TextRatio); }

void SoldierPage::hide() {
    m_page->setVisible(false);
    hideHint();
}

void SoldierPage::addRow(uint32_t name, const std::string& value) { addValueRow(m_rows, name, value); }

bool SoldierPage::show(int soldier, const T_SoldierLvlInfo* next) {
    m_kind = soldierKind(soldier);
    const T_SoldierLvlInfo* level = soldierLevel(soldier);
    m_rows->RemoveAll();
    hideHint();
    m_page->setVisible(true);
    if (!m_kind || !level) return false;
    auto* left = m_page->Find<D_Canvas>("CanvasLeft");
    left->SetPicture("InfoImage", m_kind->Icon);
    PlayBreathingAnim(left->Find("InfoImage"));
    left->SetText("NameLabel", soldierName(soldier));
    left->SetPicture("ImageAttackType", formatText("ui/res/soldier/attack_type_%d.png", m_kind->Attack_Type));
    left->SetPicture("ImageDenfenseType",
                     formatText("ui/res/soldier/denfense_type_%d.png", m_kind->Defense_Type));
    showNumbers(*level, next);
    // In the order of the texts from `TextRows` on.
    const std::string rows[] = {GetTextInfo(TextFavourites + m_kind->Attack_Favorite),
                                GetTextInfo(TextTargets + m_kind->Attack_Target),
                                std::to_string(m_kind->Space), secondsText(level->BuildTime),
                                std::to_string(m_kind->Move_Speed)};
    for (uint32_t i = 0; i < std::size(rows); ++i) addRow(TextRows + i, rows[i]);
    showRatios();
    return true;
}

void SoldierPage::showNumbers(const T_SoldierLvlInfo& level, const T_SoldierLvlInfo* next) {
    struct Number {
        const char *label, *gain;
        int32_t T_SoldierLvlInfo::*value;
    };
    constexpr Number numbers[] = {{"AtkNumLabel", "AtkAddLabel", &T_SoldierLvlInfo::Attack},
                                  {"HpNumLabel", "HpAddLabel", &T_SoldierLvlInfo::HP},
                                  {"CrystalNumLabel", "CrystalAddLabel", &T_SoldierLvlInfo::BuildCrystal}};
    auto* page = m_page->Find<D_Canvas>("CanvasLeft.AtrCanvs.AtrCanvs_1");
    for (auto [label, gain, value] : numbers) {
        page->SetText(label, std::to_string(level.*value));
        page->SetText(gain, next ? formatText("+ %d", next->*value - level.*value) : "");
    }
}

void SoldierPage::showRatios() {
    constexpr int usual = 100;
    auto* ratios = m_page->Find<D_Canvas>("CanvasAttackRatio");
    for (int armour = 1; armour <= ArmourClasses; ++armour) {
        const int percent = hitPercent(m_kind->Attack_Type, armour);
        auto* label = ratios->Find<D_Label>(formatText("Percent_%d", armour));
        label->SetText(formatText("%d%%", percent));
        label->SetColor(percent > usual ? Green : enoughColor(percent == usual));
    }
}

void SoldierPage::hideHint() { m_hint->setVisible(false); }

void SoldierPage::hint(D_Control* over, const std::string& text) {
    AudioManager::Instance()->PlayEffect(Tap);
    m_hint->SetText("Label", text);
    popOver(m_hint, over);
}
