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

enum : uint32_t { TextTip = 34615, TextNotHim = 2001 };
constexpr HeroHeadNames parts{.icon = "HeroImg"};

PlayerBase& town() { return HeroPosts::now().owner(); }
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
        if (!canStand(town(), *hero, CarvedPost, markOf(model()))) return say(TextNotHim);
        setHero(hero == model() ? nullptr : hero);
    });
    m_skill.attach(get<D_Canvas>("HeroCanvas.HeroSkillCanvas"),
                   {.label = "CommentLabel", .text = "CommentListBox"});
    onClick(
        "HeroCanvas", [this] { show("HeroCanvas.HeroSkillCanvas", false); }, Silent);
    onClick("HeroCanvas.HeroCanvsTop", [this] {
        if (model()) setHero(nullptr);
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

const Hero* HeroTotemFrame::model() const {
    return post() ? town().GetHeroById(uint32_t(int32_t(post()->GetStored()))) : nullptr;
}

void HeroTotemFrame::_initData() {
    FormBase::_initData();
    const Building* post = this->post();
    if (!post || !post->GetBuildInfo()) return Close();
    SetTitle(formatText(GetTextInfo(Texts::NameAndLevel), GetTextInfo(uint32_t(post->GetBuildInfo()->NameId)),
                        int(post->GetLvl())));
    showBuildingPicture(get("HeroCanvas.BuildingCanvas"), post->GetBaseID(), post->GetLvl(), 1.1f);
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

void HeroTotemFrame::setHero(const Hero* hero) {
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

// Shows the hero after whom the post is carved. It has his skill, up to the post's own level.
void HeroTotemFrame::_setHeroInfo() {
    const Hero* hero = model();
    auto* panel = get<D_Canvas>("HeroCanvas");
    auto* face = panel->Find<D_Canvas>("HeroCanvsTop");
    if (hero)
        showHeroHead(face, *hero, parts);
    else
        showNoHero(face);
    face->Show("AddLabel", false);
    panel->Show("HeroSkillCanvas", false);
    const T_SkillInfo* skill = hero ? skillTables().GetSkillInfo(hero->GetSkillId()) : nullptr;
    const int most = post() ? post()->GetLvl() : 0, level = skill ? std::min<int>(skill->Lvl, most) : 0;
    panel->Find<D_Image>("GemIconImg")->SetGray(!hero);
    panel->SetText("HeroSkillLvl", std::to_string(level));
    panel->SetText("BuildingSkillLvl", formatText("/%d", most));
    panel->SetText("InfoBkg.Attack", hero ? std::to_string(hero->GetAttack()) : "");
    panel->Show("InfoBkg.AttackIconImg", hero);
    const T_SkillInfo* row = skill ? skillTables().GetSkillInfo(skill->Mark, uint8_t(level)) : nullptr;
    panel->SetPicture("InfoBkg.IconImg", row ? row->Icon : "ui/res/hero/totem_skill_null.png");
    panel->SetText("InfoBkg.SkillLvl", row ? levelText(level) : "");
    if (!row) return;
    panel->SetText("HeroSkillCanvas.NameLabel", uint32_t(row->NameId));
    const HeroTotemSkill* kind = heroSkinTables().GetHeroTotemSkillInfo(hero->GetBaseID());
    const HeroTotemSkill* told =
        kind ? heroSkinTables().GetHeroTotemSkillInfo(kind->Mark, uint8_t(level)) : nullptr;
    m_skill.SetText(told ? GetTextInfo(uint32_t(told->TextId)) : "");
}

void InstallHeroTotemScreen() {
    Screens::add("HeroTotemFrame", [] { return HeroTotemFrame::Instance(); });
    HeroNews::stationed.listen([](Building* post) { HeroTotemFrame::Instance()->Refresh(post); });
}
