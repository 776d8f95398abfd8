#include "Classes/UI/Heroes/HeroAwakeFrame.h"

#include <algorithm>
#include <tuple>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Heroes/HeroCostCell.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int RiseEffects[] = {86, 87};  // shown on the hero's figure when he has awakened
enum : uint32_t {
    TextTitle = 34546,
    TextThen = 2006,
    TextHelpTitle = 2007,
    TextHelp = 2008,
    TextBooksBack = 34557,
    TextNothingBack = 34558,
    TextGear = 117772
};

// The hero's highest form: each of his stars has a row of its own.
const T_HeroInfo* highestOf(uint16_t kind) {
    constexpr int longest = 1000;  // ends the loop if a faulty table leads in a circle
    const T_HeroInfo* best = heroTables().GetHeroInfo(kind);
    for (int i = 0; best && best->NextID && i < longest; ++i) {
        const T_HeroInfo* next = heroTables().GetHeroInfo(uint16_t(best->NextID));
        if (!next) break;
        best = next;
    }
    return best;
}

// Whether the hero may be used up: he has no post, verse or pet, is in no line-up of `TeamAny`, and the
// player hasn't locked him.
bool isFree(const Hero& hero) {
    return !hero.site && !hero.tower && !hero.totem && !hero.locked && !hero.HasPosys() && !hero.companion &&
           !CHeroTeamMgr::Instance()->IsHeroInTeam(TeamAny, hero);
}

Color3 colorOfName(const T_HeroInfo& kind) {
    constexpr Color3 green{113, 247, 86}, blue{82, 188, 255}, purple{222, 86, 247}, orange{255, 127, 0};
    if (kind.Quality == QualityBlue) return blue;
    if (kind.Quality == QualityPurple) return kind.Awake ? orange : purple;
    return green;
}

}  // namespace

const Hero* HeroAwakeFrame::hero() const { return player().GetHeroById(m_hero); }
const T_HeroAwakeInfo* HeroAwakeFrame::row() const {
    return hero() ? heroSkinTables().GetHeroAwarkInfo(hero()->GetBaseID()) : nullptr;
}
int HeroAwakeFrame::missing() const { return row() ? row()->HeroNeedCount - m_choice.count() : 0; }

uint16_t HeroAwakeFrame::card() const { return Player_HeroFate::_getHeroCardIDByHeroMark(row()->HeroNeed); }

// --- The window

void HeroAwakeFrame::_initUI() {
    FormBase::_initUI();
    m_choosing.attach(this, "CanvasPopChooseHero", "CanvasShade");
    m_refund.attach(this, "CanvasPop", "CanvasShade2");
    find(m_list, "CanvasPopChooseHero.HeroListBox");
    m_listPlace = m_list;
    const std::string page = "HeroAwakeCanvs.";
    onClick("BackImg", [this] {
        const Hero* hero = this->hero();
        Close();
        HeroFrame::Instance()->DirectShowHeroInfo(hero);
    });
    onClick(page + "AtrCanvs.HelpImg", [this] {
        TipInfoPopFrame::Instance()->Show(TipTitleAndText, GetTextInfo(TextHelpTitle), GetTextInfo(TextHelp),
                                          this);
    });
    onClick(page + "TermCanvs.ItemCanvs", [this] {
        if (!row()) return;
        const auto [id, needed] = row()->ItemNeed;
        const int held = CItemMgr::Instance()->GetItemNumByID(id);
        if (held < needed)
            return ItemBatchBuyPopFrame::Instance()->BuyItem(Best3Shop, id, uint16_t(needed - held));
        SetPopFrame(ItemInfoPopFrame::Instance());
        ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, id, 1);
    });
    onClick(page + "TermCanvs.HeroCanvs", [this] {
        initChooseHero_HeroList();
        m_choosing.show();
    });
    onClick("CanvasPopChooseHero.RtnTermCanvs", [this] { m_choosing.hide(); });
    onClick(page + "TermCanvs.AwakeCanvs", [this] { _showPopUI(); });
    onClick("CanvasPop.CanvasMain.SubMitCanvas", [this] { AwakeHero(); });
    onClick(page + "SoulArmsCanvs.GoToHeroSACanvs", [this] {
        const Hero* hero = this->hero();
        Close();
        HeroFrame::Instance()->DirectShowHeroInfo_SoulArms(hero);
    });
}

void HeroAwakeFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    const std::pair<const char*, uint32_t> texts[] = {{"AtrCanvs.TitleLabel", TextThen},
                                                      {"AtrCanvs.AttackCanvs.Label", Texts::Damage},
                                                      {"AtrCanvs.LifeCanvs.Label", Texts::HitPoints},
                                                      {"AtrCanvs.AtkSpeedCanvs.Label", Texts::AttackPause},
                                                      {"AtrCanvs.MoveSpeedCanvs.Label", Texts::WalkingSpeed},
                                                      {"AtrCanvs.GradeCanvs.Label", Texts::Level},
                                                      {"TermCanvs.AwakeCanvs.Label", TextTitle},
                                                      {"SoulArmsCanvs.Tip", TextGear},
                                                      {"SoulArmsCanvs.GoToHeroSACanvs.Label", Texts::LetsGo}};
    for (auto [label, text] : texts) setText(std::string("HeroAwakeCanvs.") + label, text);
    setText("CanvasPopChooseHero.TitleLabel", Texts::Choose);
    setText("CanvasPopChooseHero.RtnTermCanvs.Label", Texts::Ok);
    setText("CanvasPop.TitleLabel", Texts::About);
    setText("CanvasPop.CanvasMain.SubMitCanvas.Label", Texts::Ok);
}

void HeroAwakeFrame::Show(const Hero* hero) {
    if (!hero || !hero->GetHeroInfo() || !heroSkinTables().GetHeroAwarkInfo(hero->GetBaseID())) return;
    m_hero = uint32_t(hero->GetID());
    FormBase::Show();
}

void HeroAwakeFrame::ShowFor(const ScreenTarget& target) { Show(player().GetHeroById(target.hero)); }

void HeroAwakeFrame::_initData() {
    FormBase::_initData();
    m_choice = {};
    m_lock.release();
    m_choosing.hide();
    m_refund.hide();
    show("HeroAwakeCanvs.SoulArmsCanvs", false);
    _refreshHeroInfo();
    _refreshTermCanvas();
}

void HeroAwakeFrame::_doClose() {
    m_choice = {};
    m_glow.stop();
    m_rise.stop();
    FormBase::_doClose();
}

// --- The awakened hero

void HeroAwakeFrame::_refreshHeroInfo() {
    const T_HeroInfo* best = row() ? highestOf(row()->NextId) : nullptr;
    if (!best) return;
    showFigure(*best);
    const int grown = best->MaxLvl - 1;  // levels after the first
    showValues(*best, best->MaxLvl, best->Attack + best->Attack_Grow * grown,
               best->HP + best->HP_Grow * grown, Future);
}

void HeroAwakeFrame::showFigure(const T_HeroInfo& kind) {
    auto* canvas = get<D_Canvas>("HeroAwakeCanvs.HeroCanvs");
    ShowHeroOnStage(canvas->Find<D_Image>("HeroImg"), canvas->Find<D_Image>("BkImg"), kind, m_glow);
    canvas->SetText("TitleCanvs.NameLabel", uint32_t(kind.NameID));
    canvas->Find<D_Label>("TitleCanvs.NameLabel")->SetColor(colorOfName(kind));
}

void HeroAwakeFrame::showValues(const T_HeroInfo& kind, int level, int64_t attack, int64_t health,
                                Values when) {
    auto* canvas = get<D_Canvas>("HeroAwakeCanvs.AtrCanvs");
    for (const char* part : {"TitleBkg", "TitleLabel", "HelpImg"}) canvas->Show(part, when == Future);
    canvas->SetPicture("StarCanvs.CurAwakeImg", GetHeroAwakeResources(kind.Awake));
    const std::pair<const char*, std::string> values[] = {
        {"StarCanvs.CurNum", std::to_string(kind.Star)},
        {"GradeCanvs.CurNum", levelText(level)},
        {"AttackCanvs.CurNum", std::to_string(attack)},
        {"LifeCanvs.CurNum", std::to_string(health)},
        {"AtkSpeedCanvs.CurNum", attackSpeedText(kind.Attack_Speed)},
        {"MoveSpeedCanvs.CurNum", std::to_string(kind.Move_Speed)}};
    for (const auto& [label, value] : values) {
        canvas->SetText(label, value);
        canvas->Find<D_Label>(label)->SetColor(when == Future ? Green : White);
    }
}

// --- Costs

void HeroAwakeFrame::_refreshTermCanvas() {
    auto* terms = get<D_Canvas>("HeroAwakeCanvs.TermCanvs");
    terms->setVisible(row());
    if (!row()) return;
    const bool hasInk = int64_t(player().GetRedEssence()) >= row()->OtherNeed;
    terms->SetPicture("ResCanvs.Img", GetResIco(Resource::RedInk));
    terms->SetText("ResCanvs.NumLabel", std::to_string(row()->OtherNeed));
    terms->Find<D_Label>("ResCanvs.NumLabel")->SetColor(enoughColor(hasInk));
    const auto [item, needed] = row()->ItemNeed;
    const int held = CItemMgr::Instance()->GetItemNumByID(item);
    terms->Find<D_ItemCanvas>("ItemCanvs.CanvasItem")
        ->SetItem(item, D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    showHaveAndNeed(terms->Find<D_Canvas>("ItemCanvs"), held, needed);
    showHaveAndNeed(terms->Find<D_Canvas>("HeroCanvs"), m_choice.count(), row()->HeroNeedCount);
    // The portrait of the family's first hero.
    for (const auto& [id, kind] : heroTables().heroes())
        if (kind->Mark == row()->HeroNeed) {
            terms->SetPicture("HeroCanvs.HeadImg", kind->Icon_s);
            break;
        }
    enable("HeroAwakeCanvs.TermCanvs.AwakeCanvs", hasInk && held >= needed && missing() <= 0);
}

void HeroAwakeFrame::ReflashItem() {
    if (IsShow() && !m_lock.isTaken()) _refreshTermCanvas();
}

// --- Choosing the heroes who are used up

std::vector<const Hero*> HeroAwakeFrame::relatives() const {
    std::vector<const Hero*> relatives;
    for (auto [id, other] : player().GetHeroList())
        if (other != hero() && other->GetHeroInfo() &&
            other->GetHeroInfo()->Mark == hero()->GetHeroInfo()->Mark && isFree(*other))
            relatives.push_back(other);
    std::stable_sort(relatives.begin(), relatives.end(), [](const Hero* a, const Hero* b) {
        const auto rank = [](const Hero& h) {
            return std::tuple(h.GetHeroInfo()->Awake, h.GetHeroInfo()->Quality, h.GetLvl(), h.GetBaseID());
        };
        return rank(*a) < rank(*b);
    });
    return relatives;
}

void HeroAwakeFrame::initChooseHero_HeroList() {
    m_list->RemoveAll();
    m_offered.clear();
    if (!row()) return;
    addCell(Keepsakes, 0);
    if (const uint16_t item = card()) addCell(Card, item);
    for (const Hero* other : relatives()) addCell(Family, other->GetID());
    // Centres the list if it has only a few cells.
    const float width = m_list->Data(0)->getContentSize().width * float(m_list->Count());
    m_list->setPositionX(m_listPlace.x() +
                         onwards(std::max(m_list->getContentSize().width - width, 0.f) / 2));
    updateCells();
}

void HeroAwakeFrame::addCell(Option option, int id) {
    m_offered.emplace_back(option, id);
    auto* cell = m_list->Append()->Find<D_Canvas>("HeroCanvs");
    for (const char* part : {"HeadBkImg", "HeroImg", "AwakeImg", "StarImg", "TopLevelImg", "StarNumLabel"})
        cell->Show(part, option == Family);
    cell->Show("HeroClipImg", option == Keepsakes);
    cell->Show("CanvasItem", option == Card);
    cell->Show("ItemNum", option == Card);
    cell->Show("LvlLabel", option != Card);
    if (option == Card)
        cell->Find<D_ItemCanvas>("CanvasItem")
            ->SetItem(uint16_t(id), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    if (option == Family) showHeroHead(cell, *player().GetHeroById(uint32_t(id)), {.icon = "HeroImg"});
    onTap(cell, this, [this, option, id] { _heroLstItemEvt(option, id); });
}

bool HeroAwakeFrame::isChosen(Option option, int id) const {
    switch (option) {
        case Keepsakes: return m_choice.keepsakes;
        case Card: return m_choice.cards;
        case Family: return std::ranges::count(m_choice.heroes, uint8_t(id));
    }
    return false;
}

// Updates the list of what can be chosen, and the costs.
void HeroAwakeFrame::updateCells() {
    // Keepsakes that replace a hero, and those that the player has.
    const int price = row()->HeroChipInstead, held = player().GetHeroClip();
    for (int i = 0; i < m_list->Count(); ++i) {
        auto* cell = m_list->Data(i)->Find<D_Canvas>("HeroCanvs");
        const auto [option, id] = m_offered[size_t(i)];
        const bool chosen = isChosen(option, id), canTap = chosen || missing() > 0;
        cell->Show("check_s", chosen);
        cell->SetTouchEnable(canTap);
        for (const char* part : {"HeadBkImg", "HeroImg", "HeroClipImg"})
            cell->Find<D_Image>(part)->SetGray(!canTap);
        const auto amount = [&](const char* label, const std::string& text, bool enough) {
            cell->SetText(label, text);
            cell->Find<D_Label>(label)->SetColor(enoughColor(enough));
        };
        if (option == Keepsakes) {
            const int needed = missing() * price;
            amount("LvlLabel",
                   chosen ? std::to_string(m_choice.keepsakes * price) : formatText("%d/%d", needed, held),
                   chosen || held >= needed);
        }
        if (option == Card) {
            const int cards = CItemMgr::Instance()->GetItemNumByID(uint16_t(id));
            amount("ItemNum", std::to_string(chosen ? m_choice.cards : cards), chosen || cards >= missing());
        }
    }
    showHaveAndNeed(get<D_Canvas>("CanvasPopChooseHero"), m_choice.count(), row()->HeroNeedCount);
    enable("CanvasPopChooseHero.RtnTermCanvs", missing() <= 0);
    _refreshTermCanvas();
}

void HeroAwakeFrame::_heroLstItemEvt(Option option, int id) {
    if (!row()) return;
    const bool chosen = isChosen(option, id);
    if (!chosen && missing() <= 0) return;
    // Keepsakes and cards replace all heroes who are still missing, or as many as the player can pay for.
    const auto toggle = [&](int& replaced, int affordable) {
        if (!chosen && affordable < 1) return say(Texts::NoneLeft);
        replaced = chosen ? 0 : std::min(missing(), affordable);
    };
    const int price = row()->HeroChipInstead;
    switch (option) {
        case Keepsakes: toggle(m_choice.keepsakes, price > 0 ? player().GetHeroClip() / price : 0); break;
        case Card: toggle(m_choice.cards, CItemMgr::Instance()->GetItemNumByID(uint16_t(id))); break;
        case Family:
            if (!std::erase(m_choice.heroes, uint8_t(id))) m_choice.heroes.push_back(uint8_t(id));
            break;
    }
    updateCells();
}

// --- Awakening

// Asks before awakening, and shows the books that the player gets back for experience beyond the required
// level.
void HeroAwakeFrame::_showPopUI() {
    if (!hero() || !row()) return;
    const int64_t needed = heroTables().GetHeroUpgradeExp(hero()->GetBaseID(), uint8_t(row()->LevelNeed - 1));
    const int64_t books = heroSkinTables().expBackCount(hero()->GetExp() - needed);
    auto* main = get<D_Canvas>("CanvasPop.CanvasMain");
    main->SetText("TipLabel", books ? TextBooksBack : TextNothingBack);
    main->Show("CanvasItem", books);
    main->Show("ItemNum", books);
    main->Find<D_ItemCanvas>("CanvasItem")
        ->SetItem(heroSkinTables().expBackItem(), D_ItemCanvas::Icon | D_ItemCanvas::Quality);
    main->SetText("ItemNum", std::to_string(books));
    m_choosing.hide();
    m_refund.show();
}

void HeroAwakeFrame::AwakeHero() {
    m_refund.hide();
    if (!hero() || !row() || missing() > 0) return;
    HeroAwakeMaterials materials{.chips = uint8_t(m_choice.keepsakes), .heroes = m_choice.heroes};
    if (m_choice.cards) materials.item = {card(), uint16_t(m_choice.cards)};
    if (!m_lock.ask([&] { return RequestHeroAwake(uint8_t(m_hero), materials); })) return;
    m_choice = {};
    _refreshTermCanvas();
}

void HeroAwakeFrame::RespHeroAwake(bool awake) {
    m_lock.release();
    if (!awake || !IsShow() || !hero()) return;
    showFigure(*hero()->GetHeroInfo());
    m_rise.stop();
    for (int effect : RiseEffects) m_rise.add(effect, get("HeroAwakeCanvs.HeroCanvs.HeroImg"));
    showValues(*hero()->GetHeroInfo(), int(hero()->GetLvl()), hero()->GetAttack(), hero()->GetMaxHP(),
               Current);
    _refreshTermCanvas();
    show("HeroAwakeCanvs.SoulArmsCanvs",
         Player_SoulArms::Instance()->CanGetSoulArmsForHero(hero()->GetHeroInfo()));
}
