#include "Classes/UI/Activity/NewActivityFrame.h"

#include <algorithm>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/WebAddress.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextRewards = 1402,
    TextWhen = 34264,
    TextWhat = 34265,
    TextToShop = 34268,
    TextTitle = 34282,
    TextToPage = 34286,
    TextTitleEx = 34485
};
const std::string Content = "CanvasInfo.CanvasContent";  // the canvas with the chosen announcement

enum { NoButton = 0, ToShop = 1, ToPage = 2 };  // `T_ActivityInfo::TaskID`: what the button opens
constexpr int Pictures = 2;                     // `T_ActivityContent::Type`; all others are texts
constexpr int ItemPicture = 7;                  // `T_ActivityIcon::kind`; others are numbers of pictures
constexpr size_t PicturesInRow = 6;

// Whether an announcement is shown now. Without a start or an end it always is.
bool isOn(uint32_t start, uint32_t end) {
    const int64_t now = GetMainPlayer()->GetServerTime();
    return !start || !end || (now >= start && now <= end);
}

// Adds the player's key to an address, so that the web page recognises him. Only the publisher's own pages
// get the key, since anybody who has it could play in his name.
std::string withKey(const std::string& address) {
    if (!isOwnPage(address)) return address;
    return address + (address.find('?') == std::string::npos ? "?" : "&") +
           "signed_key=" + AuthManager::Instance()->GetAccessKey();
}

// Shows picture `icon` of those whose files are named like `pattern`; 0: none.
void showIcon(D_Canvas* row, const char* control, const char* pattern, int icon) {
    row->Show(control, icon);
    if (icon) row->SetPicture(control, formatText(pattern, icon));
}

// Marks the row of the chosen announcement.
void showChosen(D_ListBox* list, int32_t activity) {
    for (D_Canvas* row : list->GetItems())
        row->Show("ItemCanvas.SelectBk", row->Find("ItemCanvas")->getTag() == activity);
}

// The hero whom the hero screen shows: the first one who can fight. 0: the player chooses one himself, as in
// the guide to lessons.
uint32_t heroToShow() {
    if (StepManager::Instance()->IsRunning(Guide::HeroDevour)) return 0;
    for (const auto& [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->fights()) return uint32_t(hero->GetID());
    return 0;
}

}  // namespace

// --- Short announcements

void NewActivityFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "CanvasInfo.CanvasLeft.ActivityListBox");
    onClick(Content + ".OkBtn", [this] { _onClick(); });
}

void NewActivityFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText(Content + ".LabelTimeTag", TextWhen);
    setText(Content + ".LabelCommentTag", TextWhat);
    setText(Content + ".LabelRewardCommentTag", TextRewards);
}

void NewActivityFrame::_initData() {
    FormBase::_initData();
    m_list->RemoveAll();
    show(Content, false);
    m_activity = -1;
    for (int32_t i = 0; const T_ActivityInfo* info = StaticDB::Instance()->GetActivityInfo(i); ++i) {
        if (!isOn(info->starttime, info->endtime)) continue;
        auto* row = m_list->Append()->Find<D_Canvas>("ItemCanvas");
        row->setTag(i);
        row->SetText("LabelTitle", info->Name);
        row->SetText("LabelTime", info->Time);
        showIcon(row, "Img_Type", "ui/res/NewActivity/type_%d.png", info->ImageIcon);
        showIcon(row, "Img_Tag", "ui/res/NewActivity/tag_%d.png", info->SmallIcon);
        onTap(row, this, [this, i] { _selItem(i); });
        if (m_activity < 0) m_activity = i;
    }
    if (m_activity >= 0) _selItem(m_activity);
}

void NewActivityFrame::_selItem(int32_t activity) {
    const T_ActivityInfo* info = StaticDB::Instance()->GetActivityInfo(activity);
    if (!info) return;
    m_activity = activity;
    showChosen(m_list, activity);
    show(Content);
    setText(Content + ".CanvasTitle.LabelTitle", info->Name);
    setText(Content + ".LabelTime", info->Time);
    setText(Content + ".LabelComment", info->Comment);
    setText(Content + ".LabelRewardComment", info->RewardComment);
    const bool lacksPage = info->TaskID == ToPage && info->Url.empty();
    show(Content + ".OkBtn", info->TaskID != NoButton && !lacksPage);
    setText(Content + ".OkBtn.Label", info->TaskID == ToShop ? TextToShop : TextToPage);
}

void NewActivityFrame::_onClick() {
    const T_ActivityInfo* info = StaticDB::Instance()->GetActivityInfo(m_activity);
    if (!info) return;
    if (info->TaskID == ToShop) return Screens::show("ShopFrame", {.tab = ShopSparks});
    PlatformImpl::getInstance()->OpenGrowserSkip(withKey(info->Url));
}

// --- Long announcements

void NewActivityExFrame::_initUI() {
    FormBase::_initUI();
    find(m_list, "CanvasInfo.CanvasLeft.ActivityListBox");
    find(m_blocks, Content + ".CommentListBox");
}

void NewActivityExFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitleEx));
}

void NewActivityExFrame::_initData() {
    FormBase::_initData();
    m_list->RemoveAll();
    show(Content, false);
    m_activity = -1;
    for (int32_t i = 0; const T_ActivityInfoEx* info = StaticDB::Instance()->GetActivityInfoEx(i); ++i) {
        if (!isOn(info->StartTime, info->EndTime)) continue;
        auto* row = m_list->Append()->Find<D_Canvas>("ItemCanvas");
        row->setTag(i);
        row->SetText("LabelTitle", info->Name);
        row->SetText("LabelTime_1", info->StartTimeText);
        row->SetText("LabelTime_2", info->EndTimeText);
        showIcon(row, "Img_Type", "ui/res/NewActivityEx/type_%d.png", info->ImageIcon);
        showIcon(row, "Img_Tag", "ui/res/NewActivityEx/tag_%d.png", info->SmallIcon);
        onTap(row, this, [this, i] { _selItem(i); });
        if (m_activity < 0) m_activity = i;
    }
    if (m_activity >= 0) _selItem(m_activity);
}

void NewActivityExFrame::_selItem(int32_t activity) {
    const T_ActivityInfoEx* info = StaticDB::Instance()->GetActivityInfoEx(activity);
    if (!info) return;
    m_activity = activity;
    showChosen(m_list, activity);
    show(Content);
    setText(Content + ".CanvasTitle.LabelTitle", info->Name);
    m_blocks->RemoveAll();
    for (const T_ActivityContent& block : info->Details) addBlock(block);
    m_blocks->AdjustViewAtIndex(0);
    showButtons(*info);
}

// Shows the buttons in a row, centred; if they don't fit, they become smaller.
void NewActivityExFrame::showButtons(const T_ActivityInfoEx& info) {
    constexpr float between = 10;
    auto* row = get<D_Canvas>(Content + ".CanvasBtn");
    auto* first = row->Find<D_Canvas>("OkBtn");
    while (m_buttons.size() < info.Buttons.size()) {
        D_Control* button = m_buttons.empty() ? first : first->Clone();
        if (button != first) row->Append(button, formatText("OkBtn_%d", int(m_buttons.size()) + 1));
        m_buttons.push_back(button);
    }
    first->setVisible(false);
    for (D_Control* button : m_buttons) button->setVisible(false);
    const float gap = uiScaled(between), step = float(first->Width()) + gap;
    const float width = step * float(info.Buttons.size()) - gap, rowWidth = float(row->Width());
    const float scale = std::min(1.f, rowWidth / std::max(width, 1.f));
    float x = (rowWidth - width * scale) / 2;
    for (size_t i = 0; i < info.Buttons.size(); ++i, x += step * scale) {
        const T_ActivityButton& button = info.Buttons[i];
        auto* control = static_cast<D_Canvas*>(m_buttons[i]);
        control->setVisible(true);
        control->setScale(scale);
        control->setPositionX(xFromStart(control, x));
        control->SetText(
            "Label", button.ButtonNameId ? GetTextInfo(uint32_t(button.ButtonNameId)) : button.ButtonName);
        control->RemoveAllEvent();
        onTap(control, this, [this, button] { _onClick(button); });
    }
}

void NewActivityExFrame::addBlock(const T_ActivityContent& block) {
    if (block.Type != Pictures) return addRow(block.DetailContent, {});
    const std::span<const T_ActivityIcon> icons = block.Icons;
    for (size_t first = 0; first < icons.size(); first += PicturesInRow)
        addRow("", icons.subspan(first, std::min(PicturesInRow, icons.size() - first)));
}

// Adds a text, or up to `PicturesInRow` pictures.
void NewActivityExFrame::addRow(const std::string& text, std::span<const T_ActivityIcon> icons) {
    constexpr bool toEnd = true;
    auto* row = m_blocks->Append(toEnd)->Find<D_Canvas>("ItemCanvas");
    row->Show("LabelComment", icons.empty());
    row->SetText("LabelComment", text);
    for (size_t i = 0; i < PicturesInRow; ++i) {
        const std::string cell = formatText("Icon_%d", int(i) + 1);
        row->Show(cell, i < icons.size());
        if (i >= icons.size()) continue;
        const auto [kind, id, amount] = icons[i];
        const bool isItem = kind == ItemPicture;
        const T_ItemInfo* item = isItem ? itemTables().GetItemDBInfo(uint16_t(id)) : nullptr;
        row->Show(cell + ".Img", item || !isItem);
        if (item)
            row->SetPicture(cell + ".Img", item->IconPath);
        else if (!isItem)
            row->SetPicture(cell + ".Img", formatText("ui/res/NewActivityEx/Img_%d.png", kind));
        row->SetText(cell + ".Label", amount > 0 ? timesText(amount) : "");
    }
}

void NewActivityExFrame::_onClick(const T_ActivityButton& button) {
    // The numbers of the web service.
    enum { Page = 1, Browser, Recruit, Heroes, Dungeons, TeamDungeon, TeamDefence, Defence, Shop };
    Player* player = GetMainPlayer();
    const bool needsBell = button.ButtonType == Recruit || button.ButtonType == Heroes;
    if (needsBell && !player->IsBuilt(Houses::CallingBell)) return say(whyNoHouse(Houses::CallingBell));
    // Shows a message if the feature isn't open yet.
    const auto has = [](GameFeatureType feature) {
        return Player_Power::Instance()->CheckFeatureOpen(feature);
    };
    const auto leaveFor = [this](const char* screen) {
        Close();
        Screens::show(screen);
    };
    switch (button.ButtonType) {
        case Page: return PlatformImpl::getInstance()->OpenGrowserSkip(button.ButtonUrl);
        case Browser: return PlatformImpl::getInstance()->BrowserToJump(button.ButtonUrl);
        case Recruit: return Screens::show("HeroFrame_Recruit");
        case Heroes:
            if (const uint32_t hero = heroToShow()) return Screens::show("HeroFrame", {.hero = hero});
            return Screens::show("HeroFrame");
        case Dungeons: return Screens::show("DungenMainFrame");
        case TeamDungeon:
            if (has(FeatureTeamDungeon)) leaveFor("TeamDungeonFrame");
            return;
        case TeamDefence:
            if (player->CheckBattlePower(TeamDefend::NeededPower)) leaveFor("TeamDefendFrame");
            return;
        case Defence:
            if (!g_bMonsterAtk) return say(g_strMonsterTime);
            if (has(FeatureDefensiveBattle)) Screens::show("DefensiveBattleFrame");
            return;
        case Shop: return Screens::show("ShopFrame", {.tab = ShopSparks});
        default: return;
    }
}

void InstallAnnouncedActivities() {
    Screens::add("NewActivityFrame", [] { return NewActivityFrame::Instance(); });
    Screens::add("NewActivityExFrame", [] { return NewActivityExFrame::Instance(); });
}
