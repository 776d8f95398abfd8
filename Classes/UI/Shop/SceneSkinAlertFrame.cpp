#include "Classes/UI/Shop/SceneSkinAlertFrame.h"

#include <algorithm>

#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Shop/BuySkinFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"

namespace {

constexpr const char *BuyForGood = "CanvasMain.BuyCanvas", *BuyForDays = "CanvasMain.OneCanvas",
                     *Use = "CanvasMain.UseCanvas";
enum : uint32_t { TextForDays = 34794 };

void playMusicOf(int skin) {
    if (const T_SceneSkinData* data = ShopConfig::Instance()->GetSceneSkinData(skin))
        AudioManager::Instance()->PlayBackground(data->SkinMusicPos, true);
}

}  // namespace

void SceneSkinAlertFrame::Show(int skin) {
    if (!ShopConfig::Instance()->GetSceneSkinData(skin)) return;
    m_skin = skin;
    FormBase::Show();
}

void SceneSkinAlertFrame::ShowFor(const ScreenTarget& target) { Show(target.id); }

const T_SceneSkinData* SceneSkinAlertFrame::skin() const {
    return ShopConfig::Instance()->GetSceneSkinData(m_skin);
}

void SceneSkinAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick(BuyForGood, [this] {
        Close();
        BuySkinFrame::Instance()->Show(m_skin, BuySkinForGood);
    });
    onClick(BuyForDays, [this] {
        Close();
        BuySkinFrame::Instance()->Show(m_skin, BuySkinForDays);
    });
    onClick(Use, [this] {
        Close();
        RequestSwitchSceneSkin(m_skin);
    });
}

void SceneSkinAlertFrame::_setText() {
    FormBase::_setText();
    setText(std::string(BuyForGood) + ".Label", Texts::Swap);
    setText(std::string(BuyForDays) + ".Label", TextForDays);
    setText(std::string(Use) + ".Label", Texts::Use);
}

std::vector<const char*> SceneSkinAlertFrame::buttons() const {
    const T_SceneSkinData& data = *skin();
    const SceneSkin* mine = sceneSkins->GetSceneSkinInfo(m_skin);
    const bool isBought = mine && mine->owned;
    const bool isOwned = data.SkinHaved || isBought;
    const bool isOwnedForGood = data.SkinHaved || (isBought && mine->permanent);
    std::vector<const char*> result;
    if (isOwned && m_skin != GetMainPlayer()->GetSceneSkinId()) result.push_back(Use);
    if (!isOwnedForGood) result.push_back(BuyForGood);
    // This button is only there for players who can pay.
    const auto item = uint16_t(data.SkinTimes.item);
    const int needed = std::max(data.SkinTimes.amount, 1);
    if (!isOwned && item && CItemMgr::Instance()->GetItemNumByID(item) >= needed)
        result.push_back(BuyForDays);
    return result;
}

void SceneSkinAlertFrame::_initData() {
    FormBase::_initData();
    for (const char* button : {BuyForGood, BuyForDays, Use}) show(button, false);
    if (!skin()) return;
    SetTitle(GetTextInfo(uint32_t(skin()->SkinNameText)));
    for (const char* picture : {"CanvasMain.ItemImage", "CanvasMain.WholeImage"})
        setPicture(picture, skin()->Icon);
    const std::vector<const char*> shown = buttons();
    // Without buttons, the picture is larger.
    show("CanvasMain.ItemImage", !shown.empty());
    show("CanvasMain.WholeImage", shown.empty());
    const float width = get("CanvasMain")->getContentSize().width;
    for (size_t i = 0; i < shown.size(); ++i) {
        D_Control* button = get(shown[i]);
        button->setVisible(true);
        const float middle = width * float(i + 1) / float(shown.size() + 1);
        button->setPositionX(xFromStart(button, middle - button->getContentSize().width / 2));
    }
    playMusicOf(m_skin);
}

void SceneSkinAlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    ShopFrame::Instance()->ShowFrame();
}

void SceneSkinAlertFrame::_doClose() {
    FormBase::_doClose();
    playMusicOf(GetMainPlayer()->GetSceneSkinId());
}
