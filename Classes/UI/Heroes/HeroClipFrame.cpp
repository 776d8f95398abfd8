#include "Classes/UI/Heroes/HeroClipFrame.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/HeroPlaces.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Base/FlipCard.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int ShelfEffect = 245;
constexpr Color3 Chosen{255, 216, 115};
enum : uint32_t {
    TextTitle = 1816,
    TextHelpers = 34043,
    TextBlue = 34045,
    TextPurple = 34046,
    TextHave = 34068,
    TextTooFew = 34204
};

// Number of the shelf with heroes who are used up to teach others. The other shelves are for qualities.
constexpr int Helpers = 10;
struct Shelf {
    int kind;  // the shelf's number in the table of prices
    uint32_t name;
};
constexpr Shelf shelves[] = {{Helpers, TextHelpers},
                             {QualityGreen, Texts::Normal},
                             {QualityBlue, TextBlue},
                             {QualityPurple, TextPurple}};

int priceOf(uint16_t kind) { return int(heroCampTables().GetHeroClipNum(kind)); }
std::string button(int shelf) { return formatText("ExChangeCanvs.Type_%d", shelf + 1); }

}  // namespace

void HeroClipFrame::_initUI() {
    FormBase::_initUI();
    find(m_heroes, "HeroCanvs.HeroListBox");
    m_pop.attach(this, "CanvasPop", "CanvasShade");
    m_count.init(this, get<D_Canvas>("CanvasPop.CanvasMain.CountCanvas"), [this] {
        setText("CanvasPop.ComfirmBtn.MoneyLabel", std::to_string(priceOf(m_kind) * m_count.count()));
    });
    for (int i = 0; i < int(std::size(shelves)); ++i) onClick(button(i), [this, i] { _updateTag(i); });
    get("HeroCanvs.ClipImg")->setTag(Resource::Keepsakes);
    onClick("HeroCanvs.ClipImg", &HeroClipFrame::_IconClick);
    onClick("CanvasPop.ComfirmBtn", [this] { confirm(); });
    onClick("BackImg", [this] { closeToCaller(); });
}

void HeroClipFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("HeroCanvs.TipName", TextHave);
    setText("CanvasPop.TitleLabel", Texts::Swap);
    for (int i = 0; i < int(std::size(shelves)); ++i) setText(button(i) + ".Txt", shelves[i].name);
}

void HeroClipFrame::Show(FormBase* caller) {
    m_caller = caller;
    m_shelf = 0;
    FormBase::Show();
}

void HeroClipFrame::ShowType(int shelf) {
    if (!IsShow()) Show(nullptr);
    if (IsShow()) _updateTag(shelf);
}

void HeroClipFrame::ShowFor(const ScreenTarget& target) { ShowType(target.tab); }

void HeroClipFrame::_initData() {
    FormBase::_initData();
    m_pop.hide();
    UpdateHeroClip();
    _updateTag(m_shelf);
    const char* look = HeroRecruits::asItems() ? "ui/res/hero/shelf_items.png" : "ui/res/hero/shelf.png";
    for (int i = 0; i < int(std::size(shelves)); ++i) setPicture(button(i) + ".BkgImg", look);
    StepManager::Instance()->CheckGuideByFormShow(Guide::HeroClip);
}

void HeroClipFrame::_doClose() {
    m_effect.stop();
    FormBase::_doClose();
}

void HeroClipFrame::UpdateHeroClip() {
    if (!layout()) return;
    setText("HeroCanvs.ClipLabel", std::to_string(player().GetHeroClip()));
    showPrices();
}

// --- The heroes of a shelf

void HeroClipFrame::_updateTag(int shelf) {
    if (shelf < 0 || shelf >= int(std::size(shelves))) return;
    m_shelf = shelf;
    m_effect.play(ShelfEffect, get(button(shelf) + ".Chosen"));
    for (int i = 0; i < int(std::size(shelves)); ++i) {
        get<D_Label>(button(i) + ".Txt")->SetColor(i == shelf ? Chosen : White);
        show(button(i) + ".Chosen", i == shelf);
    }
    struct Offer {
        const T_HeroInfo* hero;
        bool recommended;
    };
    std::vector<Offer> heroes;
    if (const auto* offers = heroCampTables().GetHeroClipExChangeInfo(uint8_t(shelves[shelf].kind)))
        for (auto [kind, recommended] : offers->heroes)
            if (const T_HeroInfo* hero = heroTables().GetHeroInfo(kind))
                heroes.push_back({hero, recommended});
    m_heroes->Build(int(heroes.size()));
    for (int i = 0; i < m_heroes->Count(); ++i) {
        const auto& [hero, recommended] = heroes[size_t(i)];
        showCard(m_heroes->Data(i)->Find<D_Canvas>("InfoCanvs"), *hero, recommended);
    }
    showPrices();
}

void HeroClipFrame::showCard(D_Canvas* card, const T_HeroInfo& hero, bool recommended) {
    card->setTag(hero.Id);
    card->Show("BaseCanvs");
    card->Show("SkillCanvs", false);
    card->Show("InfoImg");
    card->SetText("NameLabel", uint32_t(hero.NameID));
    card->SetPicture("BaseCanvs.HeroImg", hero.Icon_a);
    PlayBreathingAnim(card->Find("BaseCanvs.HeroImg"));
    card->SetPicture("BkImg", GetHeroStageLightResourse(hero.Quality, hero.Awake));
    card->Show("RecommendImg", IsVelmoraVersion() && recommended);
    if (const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(hero.Skill1), 1)) {
        card->SetText("SkillCanvs.NameLabel", uint32_t(skill->NameId));
        card->SetText("SkillCanvs.TxtLabel", uint32_t(skill->TextId));
    }
    onTap(card, this, [this, kind = hero.Id] { choose(kind); });
    onTap(card->Find("InfoImg"), this, [this, card] { flip(card, ToSkill); });
    onTap(card->Find("SkillCanvs"), this, [this, card] { flip(card, ToFigure); });
}

void HeroClipFrame::showPrices() {
    for (int i = 0; i < m_heroes->Count(); ++i) {
        auto* card = m_heroes->Data(i)->Find<D_Canvas>("InfoCanvs");
        const int price = priceOf(uint16_t(card->getTag()));
        card->SetText("NumLabel", std::to_string(price));
        card->Find<D_Label>("NumLabel")->SetColor(player().GetHeroClip() < price ? Red : White);
    }
}

void HeroClipFrame::flip(D_Canvas* card, bool toSkill) const {
    D_Control *from = card->Find(toSkill ? "BaseCanvs" : "SkillCanvs"),
              *to = card->Find(toSkill ? "SkillCanvs" : "BaseCanvs");
    card->Show("InfoImg", false);
    flipCard(from, to, [=] { card->Show("InfoImg", !toSkill); });
}

// --- Choosing the amount

bool HeroClipFrame::hasRoom(uint16_t kind) {
    if (HeroRecruits::asItems()) return !CItemMgr::Instance()->CheckHeroPropsIsFull(kind, 1, this);
    return HeroPlaces::ensureFree(1, this, HeroPlaces::Heroes);
}

void HeroClipFrame::choose(uint16_t kind) {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(kind);
    const int price = priceOf(kind);
    if (!hero || !hasRoom(kind) || price <= 0) return;
    if (player().GetHeroClip() < price) return say(TextTooFew);
    const bool asItem = HeroRecruits::asItems();
    const uint16_t item = GetHeroPropMatchItemID(kind);
    const T_ItemInfo* row = itemTables().GetItemDBInfo(item);
    if (asItem && !row) return;
    m_kind = kind;
    const int room =
        asItem ? row->StackNum - CItemMgr::Instance()->GetItemNumByID(item) : player().GetEmptyHeroGridNum();
    m_pop.show();
    m_count.start(std::min(std::max(room, 1), int(player().GetHeroClip() / price)));

    auto* main = get<D_Canvas>("CanvasPop.CanvasMain");
    main->Show("CanvasItem", asItem);
    main->Show("HeroCanvs", !asItem);
    if (asItem) {
        main->Find<D_ItemCanvas>("CanvasItem")->SetItem(item, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
        main->SetText("NameLabel", uint32_t(row->NameId));
        return;
    }
    main->SetText("NameLabel", uint32_t(hero->NameID));
    main->SetPicture("HeroCanvs.HeroImg", hero->Icon_s);
    main->SetText("HeroCanvs.LvlLabel", levelText(1));
    main->SetPicture("HeroCanvs.AwakeImg", GetHeroAwakeResources(hero->Awake));
    main->SetText("HeroCanvs.StarNumLabel", std::to_string(hero->Star));
}

void HeroClipFrame::confirm() {
    if (m_kind && m_count.count() > 0) playerRecruits->CreateBatchHeroByHeroClip(m_kind, m_count.count());
    m_kind = 0;
    m_pop.hide();
}

void HeroClipFrame::RespHeroClipExchange() {
    if (IsShow()) UpdateHeroClip();
}

void HeroClipFrame::GuideExchange() {
    if (!IsShow()) return;
    if (m_shelf) _updateTag(0);
    if (m_heroes->Count()) choose(uint16_t(m_heroes->Data(0)->Find("InfoCanvs")->getTag()));
}
