#include "Classes/UI/HeroManual/HeroSkinPage.h"

#include <algorithm>

#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/HeroManual/HeroSkinChangeFrame.h"
#include "Classes/UI/Heroes/HeroCostCell.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr Color3 RisingColor{80, 225, 16}, TopLevelColor{252, 112, 28};
constexpr size_t UpgradedValues = 2, Costs = 2;  // lines and cells on the page for upgrades
enum : uint32_t {
    TextTry = 119004,
    TextNotOwned = 34836,
    TextOwnLook = 119002,
    TextGives = 119003,
    TextWouldGive = 119025,
    TextAllTogether = 119026,
    TextLent = 119013,
    TextForGood = 119012,
    TextNotYet = 119011,
    TextAbout = 119023,
    TextTooLittle = 119024,
    TextNextLevel = 119018,
    TextCosts = 119019,
    TextToUpgrade = 119020,
    TextUpgrade = 119021,
    TextLastLevel = 119022
};
// By `HeroBonus`.
constexpr uint32_t bonusNames[] = {Texts::HitPoints, Texts::Damage, Texts::Tenacity,  Texts::Force,
                                   Texts::Dodge,     Texts::Parry,  Texts::LuckyBlows};
static_assert(std::size(bonusNames) == HeroBonusCount);

struct Bonuses {
    uint32_t values[HeroBonusCount];  // by `HeroBonus`
};
Bonuses bonusesOf(const std::vector<HeroSkinLvlInfo>& levels) {
    Bonuses bonuses;
    heroSkinTables().GetHeroSkinUpgradeAttrValue(bonuses.values, levels);
    return bonuses;
}
Bonuses bonusesOf(int32_t skin, int level) { return bonusesOf({{uint16_t(skin), uint8_t(level)}}); }

// Chooses the item that pays for an upgrade: the first of the skin's items of which the player has enough,
// else the first of all.
Goods withItem(Goods cost, const T_HeroSkinUp& growth) {
    if (cost.type != CostItem || growth.Item.empty()) return cost;
    const auto enough = std::ranges::find_if(growth.Item, [&](int32_t item) {
        return isCostMet({CostItem, item, cost.amount});
    });
    cost.id = enough == growth.Item.end() ? growth.Item.front() : *enough;
    return cost;
}

// Returns the price of the skin's next level.
std::vector<Goods> costsOf(const UI_HeroSkinInfo& skin) {
    std::vector<Goods> costs;
    if (const auto* level = skin.growth ? levelRow(skin.growth->Levels, skin.level) : nullptr)
        for (const Goods& cost : level->costs) costs.push_back(withItem(cost, *skin.growth));
    return costs;
}

}  // namespace

void HeroSkinPage::attach(FormBase* frame, const char* canvas) {
    m_frame = frame;
    m_canvas = frame->get<D_Canvas>(canvas);
    m_left = m_canvas->Find<D_Canvas>("LeftCanvas");
    m_infoPage = m_canvas->Find<D_Canvas>("Canvs_1");
    m_upgradePage = m_canvas->Find<D_Canvas>("Canvs_2");
    m_list = m_canvas->Find<D_ListBox>("SkinListBox");
    const auto tap = [&](D_Canvas* in, const char* control, std::function<void()> tapped) {
        onTap(in->Find(control), frame, std::move(tapped));
    };
    tap(m_left, "PreImg", [this] { showOther(-1); });
    tap(m_left, "NextImg", [this] { showOther(1); });
    tap(m_infoPage, "ExchangeCanvs", [this] { useOrBuy(); });
    tap(m_infoPage, "GoUpgradeCanvs", [this] { showPage(UpgradePage); });
    tap(m_infoPage, "Info", [this] {
        if (const T_HeroSkinInfo* skin = heroSkinTables().GetHeroSkinInfo(m_skin))
            TipPopFrame::Instance()->Show(GetTextInfo(TextAbout), GetTextInfo(uint32_t(skin->Text2)));
    });
    tap(m_upgradePage, "BackCanvs", [this] { showPage(InfoPage); });
    tap(m_upgradePage, "UpgradeCanvs", [this] { upgrade(); });
}

void HeroSkinPage::setText() {
    m_upgradePage->SetText("Label_1", TextNextLevel);
    m_upgradePage->SetText("CanvsUp.Label_2", TextCosts);
    m_infoPage->SetText("GoUpgradeCanvs.Label", TextToUpgrade);
    m_upgradePage->SetText("UpgradeCanvs.Label", TextUpgrade);
    m_upgradePage->SetText("BackCanvs.Label", Texts::Back);
    m_upgradePage->SetText("LabelTip", TextLastLevel);
}

void HeroSkinPage::show(int mark, int32_t skin) {
    m_mark = mark;
    m_skin = skin > OwnLook && !heroSkinTables().GetHeroSkinInfo(skin) ? Worn : skin;
    m_canvas->setVisible(true);
    showPage(InfoPage);
}

void HeroSkinPage::showAgain() { m_canvas->setVisible(true); }

void HeroSkinPage::hide() {
    m_canvas->setVisible(false);
    m_glow.stop();
}

bool HeroSkinPage::isShown() const { return m_canvas->isVisible(); }

void HeroSkinPage::refresh() {
    if (isShown() && hero()) showPage(m_page);
}

void HeroSkinPage::showPage(Page page) {
    m_page = page;
    showSkins();
    // Only a skin that the player has bought has a level.
    const bool hasLevel = m_skin > OwnLook && GetHeroSkinUpLv(m_mark, m_skin);
    if (!hasLevel) m_page = InfoPage;
    m_infoPage->setVisible(m_page == InfoPage);
    m_upgradePage->setVisible(m_page == UpgradePage);
    m_infoPage->Show("GoUpgradeCanvs", hasLevel);
    updateHeroSkinLeft();
    placeButtons();
    updateHeroSkinInfo();
    if (m_page == UpgradePage) ReflashSkinUp();
}

// Places the two buttons beside each other as on the page for upgrades, or a single one in the middle.
void HeroSkinPage::placeButtons() {
    D_Control *toUpgrade = m_infoPage->Find("GoUpgradeCanvs"), *use = m_infoPage->Find("ExchangeCanvs");
    const float y = toUpgrade->getPosition().y;
    const auto xOf = [this](const char* button) { return m_upgradePage->Find(button)->getPosition().x; };
    const bool both = toUpgrade->isVisible() && use->isVisible();
    const float middle = (m_infoPage->getContentSize().width - toUpgrade->getContentSize().width) / 2;
    use->setPosition(both ? xOf("BackCanvs") : middle, y);
    toUpgrade->setPosition(both ? xOf("UpgradeCanvs") : middle, y);
}

// --- The list of skins

bool HeroSkinPage::isWorn(const T_HeroSkinInfo* skin) const {
    if (skin) return heroSkin(*skin).isWorn();
    const auto skins = GetMainPlayer()->GetHeroSkinDataAll(m_mark);
    return std::ranges::none_of(skins, [](const auto& owned) { return owned.worn == 1; });
}

void HeroSkinPage::showSkins() {
    if (!hero()) return;
    std::vector<T_HeroSkinInfo> skins;
    heroSkinTables().GetHeroSkin(hero()->Id, skins);
    if (m_skin == Worn) {
        m_skin = OwnLook;
        for (const T_HeroSkinInfo& skin : skins)
            if (isWorn(&skin)) m_skin = skin.SkinId;
    }
    buildInPlace(m_list, int(skins.size()) + 1);
    // The heroes' own look is the first in the list.
    for (int i = 0; i < m_list->Count(); ++i)
        showSkin(m_list->Data(i)->Find<D_Canvas>("ItemCanvas"), i ? &skins[size_t(i) - 1] : nullptr);
    update();
}

void HeroSkinPage::showSkin(D_Canvas* cell, const T_HeroSkinInfo* skin) {
    const int32_t id = skin ? skin->SkinId : OwnLook;
    const bool owned = !skin || heroSkin(*skin).owned;
    uint32_t status = owned ? Texts::Yours : TextNotOwned;
    if (isWorn(skin)) status = Texts::Worn;
    cell->setTag(id);
    cell->SetPicture("HeroImg", skin ? skin->SmallIcon : hero()->Icon_s);
    SetHeroBkg(cell->Find<D_Image>("BkImg"), hero());
    for (const char* part : {"HeroImg", "BkImg"}) cell->Find<D_Image>(part)->SetGray(!owned);
    cell->SetText("Label", status);
    cell->Show("ChoiceImg", id == m_skin);
    cell->RemoveAllEvent();
    onTap(cell, m_frame, [this, id] {
        m_skin = id;
        showPage(InfoPage);
    });
    cell->SetTouchEnable(id != m_skin);
}

void HeroSkinPage::update() {
    if (!isShown()) return;
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* cell = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        const auto& owned = GetMainPlayer()->heroSkins;
        const auto skin = owned.find(cell->getTag());
        const bool lent = skin != owned.end() && skin->second.lent == 1;
        cell->Show("LabelTime", lent);
        if (lent) cell->SetText("LabelTime", FormateTime(skin->second.seconds, FormateSeconds));
    }
}

const T_HeroSkinInfo* HeroSkinPage::chosen() const {
    return m_skin > OwnLook ? heroSkinTables().GetHeroSkinInfo(m_skin) : nullptr;
}

void HeroSkinPage::updateHeroSkinLeft() {
    const T_HeroInfo* kind = hero();
    if (!kind) return;
    const T_HeroSkinInfo* skin = chosen();
    auto* figure = m_left->Find<D_Image>("HeroImg");
    ShowHeroOnStage(figure, m_left->Find<D_Image>("BkImage"), *kind, m_glow);
    m_left->SetText("NameCanvs.NameLabel", uint32_t(kind->NameID));
    m_left->SetPicture("SourceCanvs.BkImg", GetHeroFlagResource(kind->Quality));
    const std::vector<int> all = families();
    m_left->Show("PreImg", !all.empty() && all.front() != m_mark);
    m_left->Show("NextImg", !all.empty() && all.back() != m_mark);
    if (skin) figure->SetImage(skin->BigIcon);
    m_left->SetText("SkinLabel", skin ? uint32_t(skin->Text1) : TextOwnLook);
    m_left->Show("BottomCanvs", skin);
    if (skin) showItem(*skin);
    showButton(skin);
}

// Shows the skin's own item, and how many of it the player has.
void HeroSkinPage::showItem(const T_HeroSkinInfo& skin) {
    const UI_HeroSkinInfo info = heroSkin(skin);
    auto* counter = m_left->Find<D_Canvas>("BottomCanvs");
    auto* item = counter->Find<D_ItemCanvas>("CanvasItem");
    item->SetItem(uint16_t(skin.Item), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    item->RemoveAllEvent();
    onTap(item, m_frame, [this, id = uint16_t(skin.Item)] {
        m_frame->SetPopFrame(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, id);
    });
    counter->SetText("NumLabel", info.owned ? std::to_string(info.ownItems)
                                            : formatText("%d/%d", info.ownItems, skin.ItemNum));
}

// Shows the button to use, buy or try the skin. While the heroes wear the skin, the button is hidden.
void HeroSkinPage::showButton(const T_HeroSkinInfo* skin) {
    const UI_HeroSkinInfo info = skin ? heroSkin(*skin) : UI_HeroSkinInfo();
    const bool owned = !skin || info.owned;
    const bool isUsable = owned || info.CanExchange() || info.CanTry();
    uint32_t text = Texts::Use;
    if (!owned) text = !info.CanExchange() && info.CanTry() ? TextTry : Texts::Swap;
    auto* button = m_infoPage->Find<D_Canvas>("ExchangeCanvs");
    button->setVisible(!isWorn(skin));
    button->SetText("Label", text);
    button->SetTouchEnable(isUsable);
    button->SetGray(!isUsable);
}

void HeroSkinPage::useOrBuy() {
    constexpr bool triesOn = false;
    if (m_skin == OwnLook) return RequestUseHeroSkin(OwnLook, triesOn, uint16_t(m_mark));
    const T_HeroSkinInfo* row = chosen();
    if (!row) return;
    const UI_HeroSkinInfo skin = heroSkin(*row);
    if (!skin.owned) return buyOrTry(skin, m_frame);
    if (!skin.isWorn()) RequestUseHeroSkin(uint16_t(m_skin), triesOn, uint16_t(m_mark));
}

void HeroSkinPage::buyOrTry(const UI_HeroSkinInfo& skin, FormBase* frame) {
    const T_HeroSkinInfo& row = *skin.skin;
    if (skin.CanExchange() && row.ComItemNum > 0 && row.ItemNum > 0) {
        frame->Close();
        return HeroSkinChangeFrame::Instance()->Show(row.SkinId, frame);
    }
    if (skin.CanExchange()) return AlertFrame::Instance()->Show(AlertSkinWithoutHero, {row.SkinId}, frame);
    constexpr bool triesOn = true;
    if (skin.CanTry())
        return AlertFrame::Instance()->Show(AlertTrySkinWithoutHero, {row.TryItem, triesOn, row.Mark}, frame);
    say(Texts::NothingPaysForIt);
}

// --- The values of a skin

void HeroSkinPage::updateHeroSkinInfo() {
    const T_HeroSkinInfo* row = chosen();
    m_infoPage->Show("Info", row);
    m_infoPage->Show("TipLabel", row);
    Bonuses bonuses;
    if (row) {
        const UI_HeroSkinInfo skin = heroSkin(*row);
        describe(skin);
        bonuses = bonusesOf(m_skin, std::max(skin.level, 1));
    } else {
        m_infoPage->SetText("TitleLabel", TextAllTogether);
        bonuses = bonusesOf(GetMainPlayer()->GetHeroSkinLvlInfo(m_mark));
    }
    for (size_t i = 0; i < HeroBonusCount; ++i) {
        auto* line = m_infoPage->Find<D_Canvas>("Item_" + std::to_string(i + 1));
        line->SetText("Type", bonusNames[i]);
        line->SetText("Value", formatText("+%u", bonuses.values[i]));
    }
}

// Shows the skin's level, and whether the heroes keep its values.
void HeroSkinPage::describe(const UI_HeroSkinInfo& skin) {
    const int lastLevel = skin.growth ? int(skin.growth->Levels.size()) : 0;
    m_infoPage->SetText("TitleLabel", skin.owned ? formatText(GetTextInfo(TextGives), skin.level, lastLevel)
                                                 : GetTextInfo(TextWouldGive));
    const bool lent = skin.owned && skin.owned->lent == 1;
    const bool hasAnySkin = skin.owned || !GetMainPlayer()->GetHeroSkinLvlInfo(m_mark).empty();
    const bool keepsValues = hasAnySkin && !lent;
    uint32_t tip = keepsValues ? TextForGood : TextNotYet;
    if (lent) tip = TextLent;
    m_infoPage->SetText("TipLabel", tip);
    m_infoPage->Find<D_Label>("TipLabel")->SetColor(keepsValues ? Green : Red);
}

// --- Upgrading a skin

void HeroSkinPage::ReflashSkinUp() {
    const UI_HeroSkinInfo skin = heroSkin(*heroSkinTables().GetHeroSkinInfo(m_skin));
    if (!skin.growth) return;
    m_upgradePage->SetText("OldLvl", levelText(skin.level));
    m_upgradePage->SetText("NewLvl",
                           skin.CanUpgrade() ? levelText(skin.level + 1) : GetTextInfo(Texts::TopLevel));
    m_upgradePage->Find<D_Label>("NewLvl")->SetColor(skin.CanUpgrade() ? RisingColor : TopLevelColor);
    m_upgradePage->Show("CanvsUp", skin.CanUpgrade());
    m_upgradePage->Show("LabelTip", !skin.CanUpgrade());
    m_upgradePage->Enable("UpgradeCanvs", skin.CanUpgrade());
    showUpgradedValues(skin);
    const std::vector<Goods> costs = skin.CanUpgrade() ? costsOf(skin) : std::vector<Goods>();
    for (size_t i = 0; i < Costs; ++i)
        showHeroCost(m_upgradePage->Find<D_Canvas>("CanvsUp.CostCanvs_" + std::to_string(i + 1)),
                     i < costs.size() ? &costs[i] : nullptr, m_frame);
}

// Shows the values that the next level raises: as they are now, and as they are at that level. At the last
// level, shows values that the skin has.
void HeroSkinPage::showUpgradedValues(const UI_HeroSkinInfo& skin) {
    const T_HeroSkinUpLvl* next = levelRow(skin.growth->Levels, skin.level + 1);
    const Bonuses now = bonusesOf(m_skin, skin.level), then = bonusesOf(m_skin, skin.level + 1);
    std::vector<size_t> shown;  // each is a `HeroBonus`
    if (next) {
        for (const T_HeroSkinAttribute& attribute : next->attributes)
            shown.push_back(size_t(attribute.kind - 1));
    } else {
        for (size_t bonus = 0; bonus < HeroBonusCount; ++bonus)
            if (now.values[bonus]) shown.push_back(bonus);
    }
    for (size_t i = 0; i < UpgradedValues; ++i) {
        auto* line = m_upgradePage->Find<D_Canvas>("Item_" + std::to_string(i + 1));
        line->setVisible(i < shown.size());
        if (i >= shown.size()) continue;
        const size_t bonus = shown[i];
        line->SetText("Type", bonusNames[bonus]);
        line->SetText("Value", formatText("+%u", now.values[bonus]));
        line->SetText("AddValue",
                      next ? formatText("+%u", then.values[bonus]) : GetTextInfo(Texts::TopLevel));
        line->Find<D_Label>("AddValue")->SetColor(next ? RisingColor : TopLevelColor);
    }
}

void HeroSkinPage::upgrade() {
    const T_HeroSkinInfo* row = chosen();
    if (!row) return;
    if (!std::ranges::all_of(costsOf(heroSkin(*row)), isCostMet)) return say(TextTooLittle);
    RequestHeroSkinUpgrade(uint16_t(m_skin));
}

// --- Turning to other heroes

std::vector<int> HeroSkinPage::families() const {
    std::vector<int> families;
    for (const UI_HeroSkinInfo& skin : heroSkinList())
        if (skin.hero && !std::ranges::count(families, skin.skin->Mark)) families.push_back(skin.skin->Mark);
    return families;
}

void HeroSkinPage::showOther(int step) {
    const std::vector<int> all = families();
    const auto next = std::ranges::find(all, m_mark) - all.begin() + step;
    if (next < 0 || size_t(next) >= all.size()) return;
    const int family = all[size_t(next)];
    for (const UI_HeroSkinInfo& skin : heroSkinList())
        if (skin.skin->Mark == family) return show(family, skin.skin->SkinId);
}
