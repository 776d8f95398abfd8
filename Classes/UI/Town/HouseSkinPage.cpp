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
enum : uint32_t {
    TextUse = 215,
    TextRaise = 119021,
    TextPlain = 9604,
    TextGives = 9605,
    TextLevel = 9607,
    TextBonus = 9608,
    TextGuarded = 9609,
    TextNotOwned = 9610
};

}  // namespace

void HouseSkinPage::attach(BaseFrame* frame) {
    m_frame = frame;
    m_top = frame->get<D_Canvas>("CanvsTop_Skin");
    m_bottom = frame->get<D_Canvas>("ButtomCanvas_Skin");
    m_levels = frame->get<D_Canvas>("BuildSkinUpCanvs");
    m_list = m_bottom->Find<D_ListBox>("ListBoxBuildSkin");
    m_levelList = m_levels->Find<D_ListBox>("ListBoxSkinUp");
    const auto tap = [&](const char* control, std::function<void()> tapped) {
        onTap(m_top->Find(control), frame, std::move(tapped));
    };
    tap("InfoCanvs.InfoBtn", [this] { m_levelsOpened(); });
    tap("NextImg", [this] { turn(1); });
    tap("PreImg", [this] { turn(-1); });
    tap("ItemCanvs", [this] {
        if (const T_BuildSkinInfo* skin = chosen())
            ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, uint16_t(skin->ChangeRes.id));
    });
    const std::string buttons = "InfoCanvs.CanvasUpgrade.";
    onTap(m_top->Find(buttons + "ExchangeBtn"), frame, [this] {
        AlertFrame::Instance()->Show(AlertSkinWithoutHouse, {m_skin}, dynamic_cast<FormBase*>(m_frame));
    });
    onTap(m_top->Find(buttons + "UpgradeBtn"), frame, [this] { raise(); });
    onTap(m_top->Find(buttons + "UseBtn"), frame, [this] {
        for (const UI_BuildSkinInfo& info : m_skins)
            if (info.skin->SkinId == m_skin && info.owned)
                RequestBuildSkinSwitch(m_kind, uint16_t(info.owned->LvId));
    });
    hide();
}

void HouseSkinPage::setText() {
    const std::pair<const char*, uint32_t> texts[] = {
        {"InfoCanvs.Label", TextGives},
        {"InfoCanvs.TipLabel_1", TextPlain},
        {"InfoCanvs.TipLabel_2", TextGuarded},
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

void HouseSkinPage::open(uint16_t kind, const Building* house, int skin) {
    m_kind = kind;
    m_houseLevel = house ? std::max<int>(house->GetLvl(), 1) : 0;
    m_skin = skin;
    refresh();
}

const T_BuildSkinInfo* HouseSkinPage::chosen() const { return homeTables().GetBuildSkinInfo(m_skin); }

void HouseSkinPage::refresh() {
    hide();
    m_top->setVisible(true);
    m_bottom->setVisible(true);
    m_skins = houseSkinsOf(m_kind);
    if (m_skins.empty()) return;
    buildInPlace(m_list, int(m_skins.size()));
    for (int i = 0; i < m_list->Count(); ++i) {
        const UI_BuildSkinInfo& info = m_skins[size_t(i)];
        auto* card = m_list->Data(i)->Find<D_Canvas>("CanvasItem");
        const bool worn = m_houseLevel && info.IsUsed();
        card->setTag(info.skin->SkinId);
        card->RemoveAllEvent();
        onTap(card, m_frame, [this, id = info.skin->SkinId] { _buildSkinSel(id); });
        showBuildingPicture(card->Find("CanvasImage"), m_kind, info.pictureLevel(std::max(m_houseLevel, 1)),
                            0.25f);
        card->Find<D_Image>("BkImage")->SetGray(!info.owned);
        card->SetText("Label", worn ? Texts::Worn : info.owned ? Texts::Yours : TextNotOwned);
        card->Find<D_Label>("Label")->SetColor(worn ? White : info.owned ? Owned : Missing);
    }
    _buildSkinSel(m_skin);
}

void HouseSkinPage::_buildSkinSel(int skin) {
    auto chosen = std::ranges::find_if(m_skins, [=](const auto& info) { return info.skin->SkinId == skin; });
    if (chosen == m_skins.end()) chosen = std::ranges::find_if(m_skins, &UI_BuildSkinInfo::IsUsed);
    if (chosen == m_skins.end()) chosen = m_skins.begin();
    m_skin = chosen->skin->SkinId;
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* card = m_list->Data(i)->Find<D_Canvas>("CanvasItem");
        card->Show("BkImage_S", card->getTag() == m_skin);
    }
    m_top->SetText("LabelName", uint32_t(chosen->skin->type->TypeText));
    showBuildingPicture(m_top->Find("BuildingImg"), m_kind, chosen->pictureLevel(std::max(m_houseLevel, 1)),
                        0.8f);
    showValues(*chosen);
    showButtons(*chosen);
}

void HouseSkinPage::showValues(const UI_BuildSkinInfo& info) {
    for (const char* part :
         {"InfoCanvs.InfoBtn", "ItemCanvs", "InfoCanvs.Label", "InfoCanvs.LvCanvas", "InfoCanvs.HpCanvas"})
        m_top->Show(part, !info.isPlain());
    m_top->Show("InfoCanvs.TipLabel_1", info.isPlain());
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
    const bool raises = info.owned && !info.isPlain() && next;
    const std::pair<const char*, bool> buttons[] = {{"ExchangeBtn", !info.owned},
                                                    {"UpgradeBtn", raises},
                                                    {"UseBtn", info.owned && m_houseLevel && !info.IsUsed()}};
    const auto count =
        float(std::ranges::count_if(buttons, [](const auto& button) { return button.second; }));
    float x = 0;
    for (auto [name, shown] : buttons) {
        D_Control* button = panel->Find(name);
        const float width = float(button->Width()),
                    gap = (float(panel->Width()) - count * width) / (count + 1);
        button->setVisible(shown);
        if (shown) button->setPositionX(xFromStart(button, x += gap));
        if (shown) x += width;
    }
    if (!info.owned)
        panel->Enable("ExchangeBtn", showPrice(panel->Find<D_Canvas>("ExchangeBtn.Price"), info.price()));
    if (raises)
        panel->Enable("UpgradeBtn", showPrice(panel->Find<D_Canvas>("UpgradeBtn.Price"), info.nextPrice()));
}

void HouseSkinPage::raise() {
    for (const UI_BuildSkinInfo& info : m_skins)
        if (info.skin->SkinId == m_skin && info.owned) RequestBuildSkinIntensify(uint16_t(info.owned->LvId));
}

void HouseSkinPage::turn(int step) {
    const std::vector<UI_BuildSkinInfo> all = houseSkins();
    const auto here =
        std::ranges::find_if(all, [this](const auto& info) { return info.skin->building->Id == m_kind; });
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
        const T_BuildSkinLvlInfo* level = skin->GetLvlInfo(i + 1);
        auto* row = m_levelList->Data(i)->Find<D_Canvas>("CanvasItem");
        row->Show("CanvasBkg", i % 2 == 0);
        row->SetText("LabeLvl", levelText(i + 1));
        row->SetText("LabeHp",
                     nameAndGain(GetTextInfo(Texts::HitPoints), formatText("%d%%", level ? level->Hp : 0)));
    }
}
