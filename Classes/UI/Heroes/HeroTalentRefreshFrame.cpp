#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/Skills.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ItemCanvas.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/ItemShopFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Thumb.h"

using namespace engine;

namespace {

constexpr int HighestInShop = 7;  // the shop has no items to raise higher levels
constexpr int DrawnEffect = 10;
constexpr int LearnedEffects[] = {14, 15, 16};  // for a talent that was kept or raised
enum : uint32_t {
    TextNow = 34299,
    TextNew = 34300,
    TextBazaar = 34487,
    TextNext = 34492,
    TextTooFewItems = 34493,
    TextBetter = 34494,
    TextHighest = 34521,
    TextTooFewForHigh = 36530,
    TextNothingDrawn = 117754
};

const T_TalentUpgradeInfo* upgradeOf(const Hero* hero) {
    return hero ? talentTables().GetTalentUpgradeInfo(hero->GetTalentID()) : nullptr;
}
std::string nameOf(uint16_t item) {
    const T_ItemInfo* row = itemTables().GetItemDBInfo(item);
    return row ? GetTextInfo(uint32_t(row->NameId)) : "";
}

}  // namespace

// --- Opening and closing

void HeroTalentRefreshFrame::_initUI() {
    FormBase::_initUI();
    find(m_talents, "TalentCanvs");
    find(m_list, "ChoiceCanvs.HeroListBox");
    onClick("BackImg", &HeroTalentRefreshFrame::_backEvt);
    onClick("TalentCanvs.ReplaceCanvs.RefreshCanvs", &HeroTalentRefreshFrame::_refreshEvt);
    onClick("TalentCanvs.ReplaceCanvs.OKCanvs", &HeroTalentRefreshFrame::_keepEvt);
    onClick("TalentCanvs.ReplaceCanvs.RefreshOptionCanvs", &HeroTalentRefreshFrame::_optionEvt);
    onClick("TalentCanvs.UpgradeCanvs.UpgradeCanvs", &HeroTalentRefreshFrame::_upgradeEvt);
    onClick("TalentCanvs.UpgradeCanvs.ShopCanvs", &HeroTalentRefreshFrame::_shopEvt);
}

void HeroTalentRefreshFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Talent));
    const std::pair<const char*, uint32_t> texts[] = {{"CurrentCanvs.Title", TextNow},
                                                      {"NewCanvs.Nothing", TextNothingDrawn},
                                                      {"ReplaceCanvs.OKCanvs.Txt", Texts::Replace},
                                                      {"ReplaceCanvs.RefreshCanvs.Txt", Texts::Refresh},
                                                      {"ReplaceCanvs.RefreshCanvs.FreeLabel", Texts::Free},
                                                      {"ReplaceCanvs.RefreshOptionCanvs.Txt", Texts::Choose},
                                                      {"UpgradeCanvs.UpgradeCanvs.Txt", Texts::Upgrade},
                                                      {"UpgradeCanvs.ShopCanvs.Txt", TextBazaar}};
    for (auto [label, text] : texts) m_talents->Find<D_Label>(label)->SetTextId(text);
}

void HeroTalentRefreshFrame::InitFirstData() {
    m_pending = 0;
    m_optionsFirst = m_askTea = true;
    m_lock.release();
    m_askCredits = m_warnFull = {};
}

void HeroTalentRefreshFrame::Show(uint32_t hero, E_HeroTalentFrameTab tab) {
    m_tab = tab;
    selectValid(hero);
    if (tab == TalentUpgradeTab && !m_hero) return HeroFrame::Instance()->Show();
    m_lock.release();
    if (tab == TalentRefreshTab)
        m_option = playerItemUse->CanUseItem(TalentTea) ? TalentForTea : TalentForCredits;
    openOrUpdate();
    if (!IsShow()) return;
    constexpr int visibleBefore = 4;  // heroes who are visible before the chosen one
    const std::vector<const Hero*> all = heroes();
    const auto chosen = std::find(all.begin(), all.end(), this->hero());
    if (chosen != all.end()) scrollTo(m_list, std::max(int(chosen - all.begin()) - visibleBefore, 0));
}

void HeroTalentRefreshFrame::ShowFor(const ScreenTarget& target) {
    Show(target.hero, E_HeroTalentFrameTab(target.tab));
}

void HeroTalentRefreshFrame::_initData() {
    FormBase::_initData();
    const bool draws = m_tab == TalentRefreshTab;
    m_talents->Find("ReplaceCanvs")->setVisible(draws);
    m_talents->Find("UpgradeCanvs")->setVisible(!draws);
    m_talents->Find<D_Label>("NewCanvs.Title")->SetTextId(draws ? TextNew : TextNext);
    showList();
    _refreshHeroInfo();
    m_talents->Show("NewCanvs.Nothing", draws && !m_pending);
    showTalent("CurrentCanvs", hero() ? hero()->GetTalentID() : 0);
    if (!draws) return showUpgrade();
    showTalent("NewCanvs", m_pending);
    UpdateRefreshBtn();
    showButtonsLater();
}

// Disables the buttons for a moment, so that a hasty tap neither replaces a good talent nor keeps one that
// the player hasn't read.
void HeroTalentRefreshFrame::showButtonsLater() {
    constexpr float toRead = 1;  // seconds
    // Buttons that have just been enabled ignore taps for a moment, so they get their colour only after it.
    const auto enableLater = [this](const char* name, float seconds) {
        const auto react = [this, name] {
            m_talents->Find(name)->SetTouchEnable(true);
            m_talents->Find(name)->markAsNew();
        };
        const auto showReady = [this, name] { enableButton(name, true); };
        m_talents->run(Sequence::create({Delay::create(seconds - DoubleTap), Call::create(bind(this, react)),
                                         Delay::create(DoubleTap), Call::create(bind(this, showReady))}));
    };
    m_talents->stopActions();
    enableButton("ReplaceCanvs.OKCanvs", false);
    enableButton("ReplaceCanvs.RefreshCanvs", !hasDrawnGood());
    if (hero() && m_pending) enableLater("ReplaceCanvs.OKCanvs", toRead);
    if (hasDrawnGood()) enableLater("ReplaceCanvs.RefreshCanvs", 2 * toRead);
}

void HeroTalentRefreshFrame::Refresh() {
    if (IsShow() && m_tab == TalentUpgradeTab) return _initData();
    UpdateRefreshBtn();
}

void HeroTalentRefreshFrame::_doClose() {
    stopEffects();
    FormBase::_doClose();
}

void HeroTalentRefreshFrame::_backEvt(D_Control*) {
    const Hero* shown = hero();
    Close();
    HeroFrame::Instance()->DirectShowHeroInfo(shown);
}

// --- Heroes

const Hero* HeroTalentRefreshFrame::hero() const { return player().GetHeroById(m_hero); }

std::vector<const Hero*> HeroTalentRefreshFrame::heroes() const {
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : player().GetHeroList()) {
        // The chosen hero stays in the list, even if his talent has reached its highest level.
        const bool canUseTab = m_tab == TalentRefreshTab || id == m_hero || upgradeOf(hero);
        if (hero->fights() && canUseTab) heroes.push_back(hero);
    }
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    return heroes;
}

// Chooses the hero, or the best one if he can't use the tab.
void HeroTalentRefreshFrame::selectValid(uint32_t wanted) {
    m_hero = 0;  // else `heroes` would list the hero who was chosen before
    const std::vector<const Hero*> all = heroes();
    for (const Hero* hero : all)
        if (uint32_t(hero->GetID()) == wanted) m_hero = wanted;
    if (!m_hero && !all.empty()) m_hero = uint32_t(all.front()->GetID());
}

void HeroTalentRefreshFrame::showList() {
    const std::vector<const Hero*> all = heroes();
    buildInPlace(m_list, int(all.size()));
    for (int i = 0; i < m_list->Count(); ++i) {
        const Hero& hero = *all[size_t(i)];
        auto* cell = m_list->Data(i)->Find<D_Canvas>("HeroCanvs");
        cell->setTag(hero.GetID());
        onClick(cell, &HeroTalentRefreshFrame::_selectHeroUp);
        const std::string name = GetTextInfo(uint32_t(hero.GetHeroInfo()->NameID));
        cell->SetText("NameLabel", m_tab == TalentRefreshTab ? levelText(hero.GetLvl()) : name);
        cell->Find<D_Image>("HeroImg")->SetImage(hero.GetHeroInfo()->Icon_s);
        SetHeroBkgByHero(cell->Find<D_Image>("HeadBkImg"), &hero);
        ShowHeroStars(cell, &hero);
        cell->Find("ChoiceImg")->setVisible(uint32_t(hero.GetID()) == m_hero);
    }
}

void HeroTalentRefreshFrame::_selectHeroUp(D_Control* cell) {
    m_hero = uint32_t(cell->getTag());
    _initData();
}

void HeroTalentRefreshFrame::_refreshHeroInfo() {
    const Hero* shown = hero();
    if (!shown) return;
    auto* canvas = get<D_Canvas>("HeroCanvas");
    auto* figure = canvas->Find<D_Image>("HeroImg");
    figure->SetImage(shown->GetHeroInfo()->Icon_s);
    PlayBreathingAnim(figure);
    canvas->Find<D_Label>("LvLabel")->SetText(levelText(shown->GetLvl()));
    SetHeroBkgByHero(canvas->Find<D_Image>("HeadBkImg"), shown);
    ShowHeroStars(canvas, shown);
    setText("HeroNameLabel", uint32_t(shown->GetHeroInfo()->NameID));
    const T_SkillInfo* talent = skillOfTalent(shown->GetTalentID());
    enableButton("UpgradeCanvs.ShopCanvs", !talent || talent->Lvl <= HighestInShop);
}

// --- Talents

void HeroTalentRefreshFrame::showTalent(const char* name, uint16_t talent) {
    auto* canvas = m_talents->Find<D_Canvas>(name);
    const T_SkillInfo* skill = skillOfTalent(talent);
    auto* icon = canvas->Find<D_Image>("IconImg");
    if (skill)
        icon->SetImage(skill->Icon);
    else
        icon->ClearImage();
    canvas->Find<D_Label>("NameLabel")->SetText(skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    canvas->Find<D_Label>("CommentLabel")->SetText(skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    const int most = skill ? talentTables().GetTalentMaxLvl(talentTables().GetTalentInfo(talent)->Mark) : 0;
    canvas->Find<D_Label>("SkillLvl")->SetText(skill ? formatText("%d/%d", skill->Lvl, most) : "");
}

void HeroTalentRefreshFrame::enableButton(const char* name, bool on) {
    auto* button = m_talents->Find<D_Canvas>(name);
    button->SetTouchEnable(on);
    button->Find<D_Image>("Img")->SetGray(!on);
}

// --- Keeping the talent that was drawn

void HeroTalentRefreshFrame::_keepEvt(D_Control*) {
    if (hero() && skillOfTalent(hero()->GetTalentID()))
        AlertFrame::Instance()->Show(AlertKeepTalent, {}, this);
    else
        DoReqRePlaceTalent();  // the hero has no talent to lose
}

void HeroTalentRefreshFrame::DoReqRePlaceTalent() {
    if (m_lock.ask([this] { return RequestRefreshHeroTalent(m_hero, TalentKeep); }))
        enableButton("ReplaceCanvs.OKCanvs", false);
}

void HeroTalentRefreshFrame::RespFreshTalent(uint32_t hero, uint16_t talent, bool kept) {
    m_pending = kept ? 0 : talent;
    // If the player has used tea in his bag, this answer opens the window.
    const bool isAwaited = m_lock.answered();
    if (!layout() || (!IsShow() && !isAwaited)) return;
    playerNotices->tell(
        [=, this] {
            selectValid(hero ? hero : m_hero);
            openOrUpdate();
            stopEffects();
            if (kept)
                celebrate();
            else
                play(DrawnEffect, "NewCanvs");
        },
        // It also replaces the question whether to keep the talent that was offered before.
        {"HeroTalentRefreshFrame", "HeroFrame", "BagFrame", "AlertFrame"});
}

void HeroTalentRefreshFrame::answered() {
    if (IsShow() && !m_lock.isTaken()) _initData();
}

// --- Upgrading the current talent

void HeroTalentRefreshFrame::showUpgrade() {
    const T_TalentUpgradeInfo* upgrade = upgradeOf(hero());  // null: the talent has its highest level
    showTalent("NewCanvs", upgrade ? upgrade->NextId : 0);
    enableButton("UpgradeCanvs.UpgradeCanvs", upgrade && !m_lock.isTaken());
    auto* button = m_talents->Find<D_Canvas>("UpgradeCanvs.UpgradeCanvs");
    for (const char* part : {"NeedNum", "CanvasItem", "Txt"}) button->Find(part)->setVisible(upgrade);
    button->Find("MaxTxt")->setVisible(!upgrade);
    button->Find<D_Label>("MaxTxt")->SetTextId(TextHighest);
    if (!upgrade) return;
    auto* need = button->Find<D_Label>("NeedNum");
    const int owned = CItemMgr::Instance()->GetItemNumByID(upgrade->Item);
    need->SetText(std::to_string(upgrade->Need));
    need->SetColor(owned < upgrade->Need ? Red : White);
    if (auto* item = dynamic_cast<D_ItemCanvas*>(button->GetControl("CanvasItem")))
        item->SetItem(upgrade->Item, D_ItemCanvas::Icon);
}

void HeroTalentRefreshFrame::_upgradeEvt(D_Control*) {
    const T_TalentUpgradeInfo* upgrade = upgradeOf(hero());
    if (!upgrade) return say(TextHighest);
    if (CItemMgr::Instance()->GetItemNumByID(upgrade->Item) >= upgrade->Need)
        return AlertFrame::Instance()->Show(AlertRaiseTalent, {}, this);
    const T_SkillInfo* skill = skillOfTalent(hero()->GetTalentID());
    const uint32_t tooFew = skill && skill->Lvl > HighestInShop ? TextTooFewForHigh : TextTooFewItems;
    say(formatText(GetTextInfo(tooFew), nameOf(upgrade->Item)));
}

void HeroTalentRefreshFrame::DoReqUpgradeHeroTalent() {
    if (m_lock.ask([this] { return RequestUpgradeHeroTalent(uint8_t(m_hero)); }))
        enableButton("UpgradeCanvs.UpgradeCanvs", false);
}

void HeroTalentRefreshFrame::RespUpgradeTalent(bool learned) {
    m_lock.release();
    if (!learned) return;
    say(TextBetter);
    if (!IsShow()) return;
    m_talents->markAsNew();  // taps for this level must not buy the next, which costs more
    _initData();
    celebrate();
}

void HeroTalentRefreshFrame::_shopEvt(D_Control*) { ItemShopFrame::Instance()->Show(Best3Shop, this); }

// --- Effects

void HeroTalentRefreshFrame::play(int effect, const char* canvas) {
    m_effects.add(effect, m_talents->Find(std::string(canvas) + ".IconImg"));
}
void HeroTalentRefreshFrame::celebrate() {
    for (int effect : LearnedEffects) play(effect, "CurrentCanvs");
}
void HeroTalentRefreshFrame::stopEffects() { m_effects.stop(); }
