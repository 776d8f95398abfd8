#include "Classes/UI/Vip/VipFrame.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/VipMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr Color3 Plain{2, 105, 13};
constexpr Color3 byQuality[] = {{113, 247, 86}, {82, 188, 255}, {222, 86, 247}};  // names of heroes
constexpr float Gap = 6;       // gap between the texts of a line
constexpr bool AtOnce = true;  // draws a text before `placeBehind` measures it
enum : uint32_t {
    TextTitle = 37221,
    TextTitleEnd = 37222,
    TextMissing = 37223,
    TextMoney = 37224,
    TextForLevel = 37225,
    TextLevel = 37226,
    TextGrants = 37227,
    TextResources = 37228,
    TextHeroExp = 37229,
    TextHeroPlaces = 37230,
    TextDungeons = 37232,
    TextSieges = 37233,
    TextDaily = 37235,
    TextRecharge = 37236,
    TextHero = 37244,  // the next two numbers are for heroes of higher qualities
    TextHelper = 37247,
    TextHeroName = 37248,
    TextBuilder = 37253,
    TextNothingDaily = 31640
};

// A line in the list of a level's advantages.
struct Grant {
    uint32_t text;
    std::string value;
    Color3 color = Plain;  // colour of the value
};

std::vector<Grant> grantsOf(const T_VipLevelInfo& level) {
    std::vector<Grant> grants;
    const auto addPercent = [&](uint32_t text, float part) {
        constexpr float least = 0.001f;
        if (part >= least) grants.push_back({text, formatText("+%d%%", int(std::floor(part * 100 + 0.5f)))});
    };
    const auto addNumber = [&](uint32_t text, int32_t count) {
        if (count > 0) grants.push_back({text, formatText("+%d", count)});
    };
    addPercent(TextHeroExp, level.Add_HeroExp);
    addPercent(TextResources, level.Add_ResourcesGrow);
    addNumber(TextHeroPlaces, level.Hero_Place);
    addNumber(TextDungeons, level.Instance_Chance);
    addNumber(TextSieges, level.Siege_Chance);
    if (level.Give_worker) grants.push_back({TextBuilder, {}});
    if (const T_HeroInfo* hero = heroTables().GetHeroInfo(level.Give_HeroID)) {
        const uint32_t quality = std::min<uint32_t>(hero->Quality, std::size(byQuality) - 1);
        grants.push_back({hero->UnFight ? TextHelper : TextHero + quality,
                          formatText(GetTextInfo(TextHeroName), GetTextInfo(uint32_t(hero->NameID))),
                          byQuality[quality]});
    }
    return grants;
}

// Players see levels from 1.
std::string numberPicture(int level) { return formatText("ui/res/vip/%d.png", level + 1); }

}  // namespace

void VipFrame::_initUI() {
    FormBase::_initUI();
    find(m_levels, "ListBoxVipBtn");
    find(m_grants, "ListBoxRewardAddInfo");
    find(m_daily, "ListBoxRewardEveryday");
    onClick("RecieveCanvas", [] { RequestGainVipAward(); });
    onClick("RechargeCanvs.RechargeBtn", [] { Screens::show("ShopFrame", {.tab = ShopSparks}); });
}

void VipFrame::_setText() {
    FormBase::_setText();
    setText("LabelVipContent", TextGrants);
    setText("LabelVipEveryDay", TextDaily);
    setText("BottomCanvas.LabelNoRewardTip", TextNothingDaily);
    setText("RecieveCanvas.LabelText", Texts::Collect);
    setText("RechargeCanvs.RechargeBtn.TxtLabel", TextRecharge);
    setText("VipFrameTitle.TitleText1", TextTitle);
    setText("VipFrameTitle.TitleText2", TextTitleEnd);
}

void VipFrame::_initData() {
    m_chosen = 0;
    Refresh();
}

void VipFrame::Refresh() {
    if (!IsShow()) return;
    const int level = std::max(GetMainPlayer()->GetVipLevel(), 0);
    setPicture("VipFrameTitle.VipNum", numberPicture(level));
    showLevels();
    choose(std::max(m_chosen, level));
}

void VipFrame::RefreshGainVipAward(bool taken) {
    m_takenBy = taken ? GetMainPlayer()->GetUserId() : 0;
    if (layout()) enable("RecieveCanvas", !taken);
}

void VipFrame::beginDay() {
    m_takenBy = 0;
    Refresh();
}

// --- The levels, from the player's own upwards, and one that isn't open yet

void VipFrame::showLevels() {
    const int first = std::max(GetMainPlayer()->GetVipLevel(), 0);
    const int notOpen = VipLevels::get().GetMaxVipLevel() + 1;
    buildInPlace(m_levels, notOpen - first + 1);
    for (int i = 0; i < m_levels->Count(); ++i) showLevel(m_levels->Data(i), first + i);
}

void VipFrame::showLevel(D_Canvas* row, int level) {
    const bool isOpen = VipLevels::get().GetVipLevelInfo(level);
    auto* button = row->Find<D_Canvas>("VipCanvs");
    button->setTag(level);
    button->RemoveAllEvent();
    onTap(button, this, [=, this] { choose(level); });
    button->Enable("BkImg", isOpen);
    button->SetTouchEnable(isOpen);
    button->SetText("LabelNotOpen", Texts::NotOpenYet);
    button->Show("LabelNotOpen", !isOpen);
    button->Show("SubCanvs", isOpen);
    if (isOpen) button->SetPicture("SubCanvs.VipNum", numberPicture(level));
}

void VipFrame::choose(int level) {
    m_chosen = level;
    const T_VipLevelInfo* row = VipLevels::get().GetVipLevelInfo(level);
    showNext(level);
    showGrants(row);
    showDaily(row);
    for (int i = 0; i < m_levels->Count(); ++i) {
        auto* button = m_levels->Data(i)->Find<D_Canvas>("VipCanvs");
        const bool chosen = row && button->getTag() == level;
        button->Show("SelectBkImg", chosen);
        button->Show("BkImg", !chosen);
    }
}

void VipFrame::showNext(int level) {
    const Player* player = GetMainPlayer();
    const T_VipLevelInfo* next = VipLevels::get().GetVipLevelInfo(std::max(level, player->GetVipLevel() + 1));
    show("NextVipTipCanvas", next);
    if (!next) return;
    const std::pair<const char*, std::string> words[] = {
        {"LabelTipText1", GetTextInfo(TextMissing)},
        {"LabelMoney", formatText(GetTextInfo(TextMoney), next->Need_money - player->GetRMB())},
        {"LabelTipText2", GetTextInfo(TextForLevel)},
        {"LabelVip", formatText(GetTextInfo(TextLevel), next->Vip_Level + 1)}};
    D_Label* previous = nullptr;
    for (const auto& [name, text] : words) {
        auto* label = get<D_Label>(std::string("NextVipTipCanvas.") + name);
        label->SetText(text, AtOnce);
        if (previous) placeBehind(previous, label, Gap);
        previous = label;
    }
}

// --- The advantages of the chosen level

void VipFrame::showGrants(const T_VipLevelInfo* level) {
    constexpr int perRow = 2;
    const std::vector<Grant> grants = level ? grantsOf(*level) : std::vector<Grant>();
    const int count = int(grants.size());
    show("LabelVipContent", count > 0);
    show("GrantsCanvas", count > 0);
    m_grants->Build((count + perRow - 1) / perRow);
    for (int i = 0; i < m_grants->Count() * perRow; ++i) {
        auto* cell = m_grants->Data(i / perRow)->Find<D_Canvas>(formatText("CanvasItem_%d", i % perRow));
        cell->setVisible(i < count);
        if (i >= count) continue;
        const Grant& grant = grants[size_t(i)];
        auto *text = cell->Find<D_Label>("LabelRewardText"), *value = cell->Find<D_Label>("LabelRewardValue");
        text->SetText(formatText("%d. %s", i + 1, GetTextInfo(grant.text)), AtOnce);
        value->SetText(grant.value);
        value->SetColor(grant.color);
        placeBehind(text, value, Gap);
    }
}

void VipFrame::showDaily(const T_VipLevelInfo* level) {
    m_daily->RemoveAll();
    const auto add = [this](const std::string& picture, int32_t count) {
        constexpr bool toEnd = true;
        D_Canvas* row = m_daily->Append(toEnd);
        row->SetPicture("CanvasRewardItem.RewardImg", picture);
        row->SetText("CanvasRewardItem.LabelRewardNum", std::to_string(count));
    };
    if (level && level->Everyday_Give_HeroID)
        add(formatText("ui/res/vip/hero_%d.png", level->Everyday_Give_HeroID), 1);
    if (level && level->Everyday_Give_Honor > 0)
        add("ui/res/vip/reward_honor.png", level->Everyday_Give_Honor);
    if (level && level->Everyday_Give_Fragment > 0)
        add("ui/res/vip/reward_heroclip.png", level->Everyday_Give_Fragment);

    // At higher levels, the button to collect stays even if the list is empty.
    const bool hasNone = (!level || level->Vip_Level == 0) && !m_daily->Count();
    show("BottomCanvas.LabelNoRewardTip", hasNone);
    show("RecieveCanvas", !hasNone);
    const bool isOwnLevel = level && level->Vip_Level == GetMainPlayer()->GetVipLevel();
    enable("RecieveCanvas", isOwnLevel && m_takenBy != GetMainPlayer()->GetUserId());
}
