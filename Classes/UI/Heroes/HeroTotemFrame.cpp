#include "Classes/UI/Heroes/HeroTotemFrame.h"

#include <algorithm>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextTip = 34615, TextWatchesElsewhere = 2001 };
constexpr HeroHeadNames parts{.icon = "HeroImg"};

// The town whose posts the player arranges: his home, or one that he lays out for a mode.
PlayerBase& town() { return HeroPosts::now().owner(); }
// The hero's family; 0: no hero.
int markOf(const Hero* hero) { return hero && hero->GetHeroInfo() ? hero->GetHeroInfo()->Mark : 0; }

}  // namespace

void HeroTotemFrame::_initUI() {
    FormBase::_initUI();
    m_heroes.attach(this,
                    {.list = "ListBoxCanvs.HeroListBox", .filter = "FilterCanvs.FilterBtn", .names = parts});
    m_heroes.offerFor(CarvedPost);
    m_heroes.onBuilt([this] { mark(); });
    m_heroes.onTap([this](uint32_t id) {
        const Hero* hero = town().GetHeroById(id);
        if (!hero) return;
        if (!canStand(town(), *hero, CarvedPost, markOf(model()))) return say(TextWatchesElsewhere);
        setModel(hero == model() ? nullptr : hero);
    });
    m_explanation.attach(get<D_Canvas>("HeroCanvas.HeroSkillCanvas"),
                         {.label = "CommentLabel", .text = "CommentListBox"});
    onClick(
        "HeroCanvas", [this] { show("HeroCanvas.HeroSkillCanvas", false); }, Silent);
    onClick("HeroCanvas.HeroCanvsTop", [this] {
        if (model()) setModel(nullptr);
    });
    onClick("HeroCanvas.InfoBkg.IconImg", [this] {
        if (model()) popOver(get("HeroCanvas.HeroSkillCanvas"), get("HeroCanvas.InfoBkg.IconImg"));
    });
}

void HeroTotemFrame::_setText() {
    FormBase::_setText();
    setText("HeroCanvas.LabelTip", TextTip);
}

void HeroTotemFrame::Show(const Building* post) {
    if (!post) return;
    m_post = post->GetID();
    openOrUpdate();
}

void HeroTotemFrame::ShowFor(const ScreenTarget& target) { Show(town().GetBuilding(target.building)); }

const Building* HeroTotemFrame::post() const { return town().GetBuilding(m_post); }

const Hero* HeroTotemFrame::model() const { return post() ? town().heroOn(*post()) : nullptr; }

void HeroTotemFrame::_initData() {
    FormBase::_initData();
    const Building* post = this->post();
    if (!post || !post->GetBuildInfo()) return Close();
    SetTitle(formatText(GetTextInfo(Texts::NameAndLevel), GetTextInfo(uint32_t(post->GetBuildInfo()->NameId)),
                        int(post->GetLvl())));
    constexpr float pictureScale = 1.1f;
    showBuildingPicture(get("HeroCanvas.BuildingCanvas"), post->GetBaseID(), post->GetLvl(), pictureScale);
    m_heroes.open();
    _setHeroInfo();
}

void HeroTotemFrame::Refresh(const Building* post) {
    if (post && post->GetID() == m_post) Refresh();
}

void HeroTotemFrame::Refresh() {
    if (!IsShow()) return;
    mark();
    _setHeroInfo();
}

void HeroTotemFrame::setModel(const Hero* hero) {
    show("HeroCanvas.HeroSkillCanvas", false);
    if (post()) HeroPosts::now().station(*post(), hero);
}

void HeroTotemFrame::mark() {
    const Hero* model = this->model();
    for (D_Canvas* cell : m_heroes.cells()) {
        const Hero* hero = town().GetHeroById(uint32_t(cell->getTag()));
        cell->Show("ChoiceImg", hero && hero == model);
        if (!hero) continue;
        cell->SetText("AddLabel", std::to_string(hero->GetSkillLvlAll()));
        cell->Find<D_Image>("HeroImg")->SetGray(!canStand(town(), *hero, CarvedPost, markOf(model)));
    }
}

void HeroTotemFrame::_setHeroInfo() {
    const Hero* hero = model();
    auto* panel = get<D_Canvas>("HeroCanvas");
    auto* face = panel->Find<D_Canvas>("HeroCanvsTop");
    if (hero)
        showHeroHead(face, *hero, parts);
    else
        showNoHero(face);
    face->SetTouchEnable(hero);
    for (const char* part : {"AddLabel", "ChoiceImg"}) face->Show(part, false);
    panel->Find<D_Image>("GemIconImg")->SetGray(!hero);
    panel->SetText("InfoBkg.Attack", hero ? std::to_string(hero->GetAttack()) : "");
    panel->Show("InfoBkg.AttackIconImg", hero);
    showSkill();
}

// The post has the model's skill, but its level can't be higher than the post's own.
void HeroTotemFrame::showSkill() {
    const Hero* hero = model();
    const T_SkillInfo* learned = hero ? skillTables().GetSkillInfo(hero->GetSkillId()) : nullptr;
    const int highest = post() ? post()->GetLvl() : 0;
    const int level = learned ? std::min<int>(learned->Lvl, highest) : 0;
    const T_SkillInfo* carved = learned ? skillTables().GetSkillInfo(learned->Mark, uint8_t(level)) : nullptr;
    auto* panel = get<D_Canvas>("HeroCanvas");
    panel->Show("HeroSkillCanvas", false);
    panel->SetText("HeroSkillLvl", std::to_string(level));
    panel->SetText("BuildingSkillLvl", formatText("/%d", highest));
    panel->SetPicture("InfoBkg.IconImg", carved ? carved->Icon : "ui/res/hero/totem_skill_null.png");
    panel->SetText("InfoBkg.SkillLvl", carved ? levelText(level) : "");
    if (!carved) return;
    panel->SetText("HeroSkillCanvas.NameLabel", uint32_t(carved->NameId));
    const HeroTotemSkill* ofHero = heroSkinTables().GetHeroTotemSkillInfo(hero->GetBaseID());
    const HeroTotemSkill* explained =
        ofHero ? heroSkinTables().GetHeroTotemSkillInfo(ofHero->Mark, uint8_t(level)) : nullptr;
    m_explanation.SetText(explained ? GetTextInfo(uint32_t(explained->TextId)) : "");
}

void InstallHeroTotemScreen() {
    Screens::add("HeroTotemFrame", [] { return HeroTotemFrame::Instance(); });
    HeroNews::stationed.listen([](Building* post) { HeroTotemFrame::Instance()->Refresh(post); });
}
