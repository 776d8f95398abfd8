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

constexpr Color3 Rises{80, 225, 16}, Top{252, 112, 28};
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
    TextGoRaise = 119020,
    TextRaise = 119021,
    TextLastLevel = 119022,
    TextBack = 34669
};
// Names of the values that a skin adds, by `T_HeroSkinAttribute::kind` from 1 on.
constexpr uint32_t attributeNames[] = {Texts::HitPoints, Texts::Damage, Texts::Tenacity,  Texts::Force,
                                       Texts::Dodge,     Texts::Parry,  Texts::LuckyBlows};

using Sums = uint32_t[std::size(attributeNames)];
void sumOf(Sums& sums, int32_t skin, int level) {
    heroSkinTables().GetHeroSkinUpgradeAttrValue(sums, {{uint16_t(skin), uint8_t(level)}});
}

// Chooses the item that pays for an upgrade: the first of the skin's items of which the player has enough,
// else the first of all.
Goods withItem(Goods cost, const T_HeroSkinUp& growth) {
    if (cost.type != CostItem || growth.Item.empty()) return cost;
    cost.id = growth.Item.front();
    for (int32_t item : growth.Item)
        if (isCostMet({CostItem, item, cost.amount})) {
            cost.id = item;
            break;
        }
    return cost;
}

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
    tap(m_left, "PreImg", [this] { turn(-1); });
    tap(m_left, "NextImg", [this] { turn(1); });
    tap(m_infoPage, "ExchangeCanvs", [this] { press(); });
    tap(m_infoPage, "GoUpgradeCanvs", [this] { turnPage(UpgradePage); });
    tap(m_infoPage, "Info", [this] {
        if (const T_HeroSkinInfo* skin = heroSkinTables().GetHeroSkinInfo(m_skin))
            TipPopFrame::Instance()->Show(GetTextInfo(TextAbout), GetTextInfo(uint32_t(skin->Text2)));
    });
    tap(m_upgradePage, "BackCanvs", [this] { turnPage(InfoPage); });
    tap(m_upgradePage, "UpgradeCanvs", [this] { upgrade(); });
}

void HeroSkinPage::setText() {
    m_upgradePage->SetText("Label_1", TextNextLevel);
    m_upgradePage->SetText("CanvsUp.Label_2", TextCosts);
    m_infoPage->SetText("GoUpgradeCanvs.Label", TextGoRaise);
    m_upgradePage->SetText("UpgradeCanvs.Label", TextRaise);
    m_upgradePage->SetText("BackCanvs.Label", TextBack);
    m_upgradePage->SetText("LabelTip", TextLastLevel);
}

void HeroSkinPage::show(int mark, int32_t skin) {
    m_mark = mark;
    m_skin = skin > OwnLook && !heroSkinTables().GetHeroSkinInfo(skin) ? Worn : skin;
    m_canvas->setVisible(true);
    turnPage(InfoPage);
}

void HeroSkinPage::showAgain() { m_canvas->setVisible(true); }

void HeroSkinPage::hide() {
    m_canvas->setVisible(false);
    m_glow.stop();
}

bool HeroSkinPage::isShown() const { return m_canvas->isVisible(); }

void HeroSkinPage::refresh() {
    if (isShown() && hero()) turnPage(m_page);
}

void HeroSkinPage::turnPage(Page page) {
    m_page = page;
    showSkins();
    const bool raised = m_skin > OwnLook && GetHeroSkinUpLv(m_mark, m_skin);
    if (!raised) m_page = InfoPage;
    m_infoPage->setVisible(m_page == InfoPage);
    m_upgradePage->setVisible(m_page == UpgradePage);
    m_infoPage->Show("GoUpgradeCanvs", raised);
    updateHeroSkinLeft();
    placeButtons();
    updateHeroSkinInfo();
    if (m_page == UpgradePage) ReflashSkinUp();
}

// Places the two buttons beside each other as on the page for upgrades, or a single one in the middle.
void HeroSkinPage::placeButtons() {
    D_Control *raise = m_infoPage->Find("GoUpgradeCanvs"), *wear = m_infoPage->Find("ExchangeCanvs");
    const float y = raise->getPosition().y;
    const auto at = [this](const char* like) { return m_upgradePage->Find(like)->getPosition().x; };
    const bool both = raise->isVisible() && wear->isVisible();
    const float middle = (m_infoPage->getContentSize().width - raise->getContentSize().width) / 2;
    wear->setPosition(both ? at("BackCanvs") : middle, y);
    raise->setPosition(both ? at("UpgradeCanvs") : middle, y);
}

// --- The list of skins

bool HeroSkinPage::wearsOwnLook() const {
    const auto skins = GetMainPlayer()->GetHeroSkinDataAll(m_mark);
    return std::none_of(skins.begin(), skins.end(), [](const auto& skin) { return skin.worn == 1; });
}

void HeroSkinPage::showSkins() {
    if (!hero()) return;
    std::vector<T_HeroSkinInfo> skins;
    heroSkinTables().GetHeroSkin(hero()->Id, skins);
    if (m_skin == Worn) {
        m_skin = OwnLook;
        for (const T_HeroSkinInfo& skin : skins)
            if (heroSkin(skin).isWorn()) m_skin = skin.SkinId;
    }
    buildInPlace(m_list, int(skins.size()) + 1);
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* cell = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        const UI_HeroSkinInfo skin = i ? heroSkin(skins[size_t(i) - 1]) : UI_HeroSkinInfo();
        const int32_t id = i ? skin.skin->SkinId : OwnLook;
        const bool worn = i ? skin.isWorn() : wearsOwnLook(), owned = !i || skin.owned;
        cell->setTag(id);
        cell->SetPicture("HeroImg", i ? skin.skin->SmallIcon : hero()->Icon_s);
        SetHeroBkg(cell->Find<D_Image>("BkImg"), hero());
        for (const char* part : {"HeroImg", "BkImg"}) cell->Find<D_Image>(part)->SetGray(!owned);
        cell->SetText("Label", worn ? Texts::Worn : owned ? Texts::Yours : TextNotOwned);
        cell->Show("ChoiceImg", id == m_skin);
        cell->RemoveAllEvent();
        onTap(cell, m_frame, [this, id] {
            m_skin = id;
            turnPage(InfoPage);
        });
        cell->SetTouchEnable(id != m_skin);
    }
    update();
}

void HeroSkinPage::update() {
    if (!isShown()) return;
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* cell = m_list->Data(i)->Find<D_Canvas>("ItemCanvas");
        const auto& mine = GetMainPlayer()->heroSkins;
        const auto skin = mine.find(cell->getTag());
        const bool lent = skin != mine.end() && skin->second.lent == 1;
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
    const T_HeroSkinInfo* row = chosen();
    auto* figure = m_left->Find<D_Image>("HeroImg");
    ShowHeroOnStage(figure, m_left->Find<D_Image>("BkImage"), *kind, m_glow);
    m_left->SetText("NameCanvs.NameLabel", uint32_t(kind->NameID));
    m_left->SetPicture("SourceCanvs.BkImg", GetHeroFlagResource(kind->Quality));
    const std::vector<int> families = marks();
    m_left->Show("PreImg", !families.empty() && families.front() != m_mark);
    m_left->Show("NextImg", !families.empty() && families.back() != m_mark);
    if (row) figure->SetImage(row->BigIcon);
    m_left->SetText("SkinLabel", row ? uint32_t(row->Text1) : TextOwnLook);
    m_left->Show("BottomCanvs", row);
    if (row) showItem(*row);
    showButton(row);
}

// Shows the skin's own item, and how many of it the player has.
void HeroSkinPage::showItem(const T_HeroSkinInfo& row) {
    const UI_HeroSkinInfo skin = heroSkin(row);
    auto* counter = m_left->Find<D_Canvas>("BottomCanvs");
    auto* item = counter->Find<D_ItemCanvas>("CanvasItem");
    item->SetItem(uint16_t(row.Item), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    item->RemoveAllEvent();
    onTap(item, m_frame, [this, id = uint16_t(row.Item)] {
        m_frame->SetPopFrame(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, id);
    });
    counter->SetText("NumLabel", skin.owned ? std::to_string(skin.ownItems)
                                            : formatText("%d/%d", skin.ownItems, row.ItemNum));
}

// Shows the button that calls `press`, to use, try or buy the skin. While the heroes wear the skin, the
// button is hidden. Null: the heroes' own look.
void HeroSkinPage::showButton(const T_HeroSkinInfo* row) {
    const UI_HeroSkinInfo skin = row ? heroSkin(*row) : UI_HeroSkinInfo();
    const bool owned = !row || skin.owned;
    const bool can = owned || skin.CanExchange() || skin.CanTry();
    uint32_t text = Texts::Use;
    if (!owned) text = !skin.CanExchange() && skin.CanTry() ? TextTry : Texts::Swap;
    auto* button = m_infoPage->Find<D_Canvas>("ExchangeCanvs");
    button->setVisible(!(row ? skin.isWorn() : wearsOwnLook()));
    button->SetText("Label", text);
    button->SetTouchEnable(can);
    button->SetGray(!can);
}

void HeroSkinPage::press() {
    if (m_skin == OwnLook) return RequestUseHeroSkin(0, false, uint16_t(m_mark));
    const T_HeroSkinInfo* row = heroSkinTables().GetHeroSkinInfo(m_skin);
    if (!row) return;
    const UI_HeroSkinInfo skin = heroSkin(*row);
    if (!skin.owned) return buyOrTry(skin, m_frame);
    if (!skin.isWorn()) RequestUseHeroSkin(uint16_t(m_skin), false, uint16_t(m_mark));
}

void HeroSkinPage::buyOrTry(const UI_HeroSkinInfo& skin, FormBase* frame) {
    const T_HeroSkinInfo& row = *skin.skin;
    if (skin.CanExchange() && row.ComItemNum > 0 && row.ItemNum > 0) {
        frame->Close();
        return HeroSkinChangeFrame::Instance()->Show(row.SkinId, frame);
    }
    if (skin.CanExchange()) return AlertFrame::Instance()->Show(AlertSkinWithoutHero, {row.SkinId}, frame);
    if (skin.CanTry())
        return AlertFrame::Instance()->Show(AlertTrySkinWithoutHero, {row.TryItem, 1, row.Mark}, frame);
    say(Texts::NothingPaysForIt);
}

// --- The values of a skin

void HeroSkinPage::updateHeroSkinInfo() {
    Sums sums;
    const T_HeroSkinInfo* row = chosen();
    m_infoPage->Show("Info", row);
    m_infoPage->Show("TipLabel", row);
    if (row) {
        const UI_HeroSkinInfo skin = heroSkin(*row);
        sumOf(sums, m_skin, std::max(skin.level, 1));
        const int last = skin.growth ? int(skin.growth->Levels.size()) : 0;
        m_infoPage->SetText("TitleLabel", skin.owned ? formatText(GetTextInfo(TextGives), skin.level, last)
                                                     : GetTextInfo(TextWouldGive));
        const bool lent = skin.owned && skin.owned->lent == 1;
        const bool keepsValues =
            !lent && (skin.owned || !GetMainPlayer()->GetHeroSkinLvlInfo(m_mark).empty());
        m_infoPage->SetText("TipLabel", lent ? TextLent : keepsValues ? TextForGood : TextNotYet);
        m_infoPage->Find<D_Label>("TipLabel")->SetColor(keepsValues ? Green : Red);
    } else {
        heroSkinTables().GetHeroSkinUpgradeAttrValue(sums, GetMainPlayer()->GetHeroSkinLvlInfo(m_mark));
        m_infoPage->SetText("TitleLabel", TextAllTogether);
    }
    for (size_t i = 0; i < std::size(sums); ++i) {
        auto* line = m_infoPage->Find<D_Canvas>("Item_" + std::to_string(i + 1));
        line->SetText("Type", attributeNames[i]);
        line->SetText("Value", formatText("+%u", sums[i]));
    }
}

// --- Upgrading a skin

void HeroSkinPage::ReflashSkinUp() {
    const UI_HeroSkinInfo skin = heroSkin(*heroSkinTables().GetHeroSkinInfo(m_skin));
    if (!skin.growth) return;
    const T_HeroSkinUpLvl* next = levelRow(skin.growth->Levels, skin.level + 1);
    m_upgradePage->SetText("OldLvl", levelText(skin.level));
    m_upgradePage->SetText("NewLvl", next ? levelText(skin.level + 1) : GetTextInfo(Texts::TopLevel));
    m_upgradePage->Find<D_Label>("NewLvl")->SetColor(next ? Rises : Top);
    m_upgradePage->Show("CanvsUp", next);
    m_upgradePage->Show("LabelTip", !next);
    m_upgradePage->Enable("UpgradeCanvs", next);

    Sums now, then;
    sumOf(now, m_skin, skin.level);
    sumOf(then, m_skin, skin.level + 1);
    std::vector<int> kinds;
    if (next)
        for (const T_HeroSkinAttribute& attribute : next->attributes) kinds.push_back(attribute.kind);
    else
        for (int kind = 1; kind <= int(std::size(attributeNames)); ++kind)
            if (now[kind - 1]) kinds.push_back(kind);
    for (size_t i = 0; i < 2; ++i) {
        auto* line = m_upgradePage->Find<D_Canvas>("Item_" + std::to_string(i + 1));
        line->setVisible(i < kinds.size());
        if (i >= kinds.size()) continue;
        const auto kind = size_t(kinds[i] - 1);
        line->SetText("Type", attributeNames[kind]);
        line->SetText("Value", formatText("+%u", now[kind]));
        line->SetText("AddValue", next ? formatText("+%u", then[kind]) : GetTextInfo(Texts::TopLevel));
        line->Find<D_Label>("AddValue")->SetColor(next ? Rises : Top);
    }
    const std::vector<Goods> costs = next ? costsOf(skin) : std::vector<Goods>();
    for (size_t i = 0; i < 2; ++i)
        showHeroCost(m_upgradePage->Find<D_Canvas>("CanvsUp.CostCanvs_" + std::to_string(i + 1)),
                     i < costs.size() ? &costs[i] : nullptr, m_frame);
}

void HeroSkinPage::upgrade() {
    const T_HeroSkinInfo* row = heroSkinTables().GetHeroSkinInfo(m_skin);
    if (!row) return;
    const std::vector<Goods> costs = costsOf(heroSkin(*row));
    if (!std::all_of(costs.begin(), costs.end(), isCostMet)) return say(TextTooLittle);
    RequestHeroSkinUpgrade(uint16_t(m_skin));
}

// --- Turning to other heroes

std::vector<int> HeroSkinPage::marks() const {
    std::vector<int> marks;
    for (const UI_HeroSkinInfo& skin : heroSkinList())
        if (skin.hero && !std::count(marks.begin(), marks.end(), skin.skin->Mark))
            marks.push_back(skin.skin->Mark);
    return marks;
}

void HeroSkinPage::turn(int step) {
    const std::vector<int> families = marks();
    const auto at = std::find(families.begin(), families.end(), m_mark) - families.begin() + step;
    if (at < 0 || size_t(at) >= families.size()) return;
    const int next = families[size_t(at)];
    for (const UI_HeroSkinInfo& skin : heroSkinList())
        if (skin.skin->Mark == next) return show(next, skin.skin->SkinId);
}
