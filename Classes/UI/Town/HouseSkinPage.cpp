#include "Classes/UI/Town/HouseSkinPage.h"

#include <algorithm>

#include "Classes/Data/HomeTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr Color3 Owned{245, 227, 188}, Missing{170, 176, 200};
constexpr float CardScale = 0.25f, LargeScale = 0.8f;  // scales of a building on a card, and above its values
enum : uint32_t {
    TextUse = 215,
    TextRaise = 119021,
    TextPlain = 9604,
    TextGives = 9605,
    TextLevel = 9607,
    TextBonus = 9608,
    TextNeedsHouse = 9609,
    TextNotOwned = 9610
};

// How a card tells whether the player has its skin.
struct Status {
    uint32_t text;
    Color3 color;
};
Status statusOf(const UI_BuildSkinInfo& info, bool worn) {
    if (worn) return {Texts::Worn, White};
    return info.owned ? Status{Texts::Yours, Owned} : Status{TextNotOwned, Missing};
}

}  // namespace

void HouseSkinPage::attach(BaseFrame* frame) {
    m_frame = frame;
    m_top = frame->get<D_Canvas>("CanvsTop_Skin");
    m_bottom = frame->get<D_Canvas>("ButtomCanvas_Skin");
    m_levels = frame->get<D_Canvas>("BuildSkinUpCanvs");
    m_list = m_bottom->Find<D_ListBox>("ListBoxBuildSkin");
    m_levelList = m_levels->Find<D_ListBox>("ListBoxSkinUp");
    const auto tap = [&](const std::string& control, std::function<void()> tapped) {
        onTap(m_top->Find(control), frame, std::move(tapped));
    };
    tap("InfoCanvs.InfoBtn", [this] { m_levelsOpened(); });
    tap("NextImg", [this] { goToBuilding(ToNext); });
    tap("PreImg", [this] { goToBuilding(ToPrevious); });
    tap("ItemCanvs", [this] {
        if (const T_BuildSkinInfo* skin = chosen())
            ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, uint16_t(skin->ChangeRes.id));
    });
    const std::string buttons = "InfoCanvs.CanvasUpgrade.";
    tap(buttons + "ExchangeBtn", [this] {
        AlertFrame::Instance()->Show(AlertSkinWithoutHouse, {m_skin}, dynamic_cast<FormBase*>(m_frame));
    });
    tap(buttons + "UpgradeBtn", [this] {
        if (const auto* level = ownedLevel()) RequestBuildSkinIntensify(uint16_t(level->LvId));
    });
    tap(buttons + "UseBtn", [this] {
        if (const auto* level = ownedLevel()) RequestBuildSkinSwitch(m_baseId, uint16_t(level->LvId));
    });
    hide();
}

void HouseSkinPage::setText() {
    const std::pair<const char*, uint32_t> texts[] = {
        {"InfoCanvs.Label", TextGives},
        {"InfoCanvs.TipLabel_1", TextPlain},
        {"InfoCanvs.TipLabel_2", TextNeedsHouse},
        {"InfoCanvs.HpCanvas.Label", Texts::HitPoints},
        {"InfoCanvs.CanvasUpgrade.ExchangeBtn.Label", Texts::Swap},
        {"InfoCanvs.CanvasUpgrade.UpgradeBtn.Label", TextRaise},
        {"InfoCanvs.CanvasUpgrade.UseBtn.Label", TextUse}};
    for (auto [label, text] : texts) m_top->SetText(label, text);
    m_levels->SetText("Label_1", TextLevel);
    m_levels->SetText("Label_2", TextBonus);
}

void HouseSkinPage::hide() {
    for (D_Canvas* part : {m_top, m_bottom, m_levels}) part->setVisible(false);
}

void HouseSkinPage::open(uint16_t baseId, const Building* house, int skin) {
    m_baseId = baseId;
    m_houseLevel = house ? std::max<int>(house->GetLvl(), 1) : 0;
    m_skin = skin;
    refresh();
}

const T_BuildSkinInfo* HouseSkinPage::chosen() const { return homeTables().GetBuildSkinInfo(m_skin); }

const T_BuildSkinLvlInfo* HouseSkinPage::ownedLevel() const {
    for (const UI_BuildSkinInfo& info : m_skins)
        if (info.skin->SkinId == m_skin) return info.owned;
    return nullptr;
}

void HouseSkinPage::refresh() {
    hide();
    m_top->setVisible(true);
    m_bottom->setVisible(true);
    m_skins = houseSkinsOf(m_baseId);
    if (m_skins.empty()) return;
    buildInPlace(m_list, int(m_skins.size()));
    for (int i = 0; i < m_list->Count(); ++i) {
        const UI_BuildSkinInfo& info = m_skins[size_t(i)];
        auto* card = m_list->Data(i)->Find<D_Canvas>("CanvasItem");
        const Status status = statusOf(info, m_houseLevel && info.IsUsed());
        card->setTag(info.skin->SkinId);
        card->RemoveAllEvent();
        onTap(card, m_frame, [this, id = info.skin->SkinId] { _buildSkinSel(id); });
        showBuilding(card->Find("CanvasImage"), info, CardScale);
        card->Find<D_Image>("BkImage")->SetGray(!info.owned);
        card->SetText("Label", status.text);
        card->Find<D_Label>("Label")->SetColor(status.color);
    }
    _buildSkinSel(m_skin);
}

// Chooses a skin by its `SkinId`. For any other number, such as `Worn`, chooses the skin that the building
// has.
void HouseSkinPage::_buildSkinSel(int skin) {
    auto found = std::ranges::find_if(m_skins, [=](const auto& info) { return info.skin->SkinId == skin; });
    if (found == m_skins.end()) found = std::ranges::find_if(m_skins, &UI_BuildSkinInfo::IsUsed);
    if (found == m_skins.end()) found = m_skins.begin();
    const UI_BuildSkinInfo& info = *found;
    m_skin = info.skin->SkinId;
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* card = m_list->Data(i)->Find<D_Canvas>("CanvasItem");
        card->Show("BkImage_S", card->getTag() == m_skin);
    }
    m_top->SetText("LabelName", uint32_t(info.skin->type->TypeText));
    showBuilding(m_top->Find("BuildingImg"), info, LargeScale);
    showValues(info);
    showButtons(info);
}

void HouseSkinPage::showBuilding(D_Control* canvas, const UI_BuildSkinInfo& info, float scale) const {
    const int level = std::max(m_houseLevel, 1);
    showBuildingPicture(canvas, m_baseId, info.pictureLevel(level), scale);
}

void HouseSkinPage::showValues(const UI_BuildSkinInfo& info) {
    for (const char* part :
         {"InfoCanvs.InfoBtn", "ItemCanvs", "InfoCanvs.Label", "InfoCanvs.LvCanvas", "InfoCanvs.HpCanvas"})
        m_top->Show(part, !info.isPlain());
    m_top->Show("InfoCanvs.TipLabel_1", info.isPlain());
    // Skins of other buildings need a house, too, but only skins of the Slinger Tower have this note. It has
    // to stay so, as all devices do the same.
    m_top->Show("InfoCanvs.TipLabel_2",
                !info.isPlain() && kindOf(*info.skin->building) == HouseKind::SlingerTower);
    if (info.isPlain()) return;
    m_top->SetPicture("ItemCanvs.Icon", pictureOf(info.price()).icon);
    m_top->SetText("ItemCanvs.NumLabel",
                   std::to_string(CItemMgr::Instance()->GetItemNumByID(uint16_t(info.skin->ChangeRes.id))));
    const T_BuildSkinLvlInfo *now = info.owned, *next = info.next();
    const std::string highest = GetTextInfo(Texts::TopLevel);
    m_top->SetText("InfoCanvs.LvCanvas.Lvl_1", levelText(now ? int(now->Lv) : 0));
    m_top->SetText("InfoCanvs.LvCanvas.Lvl_2", next ? levelText(next->Lv) : highest);
    m_top->SetText("InfoCanvs.HpCanvas.Lvl_1", formatText("+%d%%", now ? now->Hp : 0));
    m_top->SetText("InfoCanvs.HpCanvas.Lvl_2", next ? formatText("+%d%%", next->Hp) : highest);
}

void HouseSkinPage::showButtons(const UI_BuildSkinInfo& info) {
    auto* panel = m_top->Find<D_Canvas>("InfoCanvs.CanvasUpgrade");
    const T_BuildSkinLvlInfo* next = info.next();
    const bool canGrow = info.owned && !info.isPlain() && next;
    const std::pair<const char*, bool> buttons[] = {{"ExchangeBtn", !info.owned},
                                                    {"UpgradeBtn", canGrow},
                                                    {"UseBtn", info.owned && m_houseLevel && !info.IsUsed()}};
    const auto count =
        float(std::ranges::count_if(buttons, [](const auto& button) { return button.second; }));
    float start = 0;  // of the next button, from the side where reading begins
    for (auto [name, shown] : buttons) {
        D_Control* button = panel->Find(name);
        button->setVisible(shown);
        if (!shown) continue;
        const auto width = float(button->Width());
        start += (float(panel->Width()) - count * width) / (count + 1);  // equal gaps
        button->setPositionX(xFromStart(button, start));
        start += width;
    }
    if (!info.owned)
        panel->Enable("ExchangeBtn", showPrice(panel->Find<D_Canvas>("ExchangeBtn.Price"), info.price()));
    if (canGrow)
        panel->Enable("UpgradeBtn", showPrice(panel->Find<D_Canvas>("UpgradeBtn.Price"), info.nextPrice()));
}

void HouseSkinPage::goToBuilding(Step step) {
    const std::vector<UI_BuildSkinInfo> all = houseSkins();
    const auto here =
        std::ranges::find_if(all, [this](const auto& info) { return info.skin->building->Id == m_baseId; });
    if (here == all.end()) return;
    const auto count = int(all.size()), at = int(here - all.begin());
    m_other(*all[size_t((at + step + count) % count)].skin);
}

void HouseSkinPage::showLevels() {
    const T_BuildSkinInfo* skin = chosen();
    if (!skin) return;
    hide();
    m_levels->setVisible(true);
    m_levelList->Build(int(skin->levels.size()));
    for (int i = 0; i < m_levelList->Count(); ++i) {
        const int number = i + 1;
        const T_BuildSkinLvlInfo* level = skin->GetLvlInfo(number);
        const bool hasBackground = i % 2 == 0;
        auto* row = m_levelList->Data(i)->Find<D_Canvas>("CanvasItem");
        row->Show("CanvasBkg", hasBackground);
        row->SetText("LabeLvl", levelText(number));
        row->SetText("LabeHp",
                     nameAndGain(GetTextInfo(Texts::HitPoints), formatText("%d%%", level ? level->Hp : 0)));
    }
}
