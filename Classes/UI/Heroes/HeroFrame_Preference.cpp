#include "Classes/UI/Heroes/HeroFrame_Preference.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextTitle = 34863, TextCount = 34864, TextTip = 34865, TextNoRoom = 44208 };

void showPortrait(D_Canvas* cell, const Hero& hero) {
    for (D_Control* part : cell->controls()) part->setVisible(true);
    cell->setTag(hero.GetID());
    cell->Find("BkImg")->setVisible(false);
    cell->Find<D_Label>("LvlLabel")->SetText(formatText("Lv%d", hero.GetLvl()));
    cell->Find<D_Image>("IconImg")->SetImage(hero.GetHeroInfo()->Icon_s);
    SetHeroBkgByHero(cell->Find<D_Image>("HeadBkImg"), &hero);
    ShowHeroStars(cell, &hero);
}

bool isPreferred(const Hero* hero) {
    const std::vector<Hero*> preferred = GetMainPlayer()->GetPreferenceHeroes();
    return std::find(preferred.begin(), preferred.end(), hero) != preferred.end();
}

}  // namespace

void HeroFrame_Preference::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", &HeroFrame_Preference::_backClick);
    find(m_heroes, "HeroPreferenceCanvas.CanvsBottom.HeroListBox");
    // The order runs along the rows' cells.
    for (size_t i = 0; i < m_selected.size(); ++i) {
        find(m_selected[i],
             formatText("HeroPreferenceCanvas.CanvsTop.SelectedListBox.RowCanvs_%d.HeroCanvs_%d",
                        int(i % 5 + 1), int(i / 5 + 1)));
        onClick(m_selected[i], &HeroFrame_Preference::_selectedItemClickEvt);
    }
}

void HeroFrame_Preference::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    layout()
        ->GetRoot()
        ->Find<D_Label>("HeroPreferenceCanvas.CanvsTop.CanvasRight.TipLabel")
        ->SetTextId(TextTip);
}

void HeroFrame_Preference::_initData() {
    FormBase::_initData();
    _refreshSelected();
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight) heroes.push_back(hero);
    std::stable_sort(heroes.begin(), heroes.end(), SortHero);
    m_heroes->Build(int(heroes.size()));
    for (int i = 0; i < m_heroes->Count(); ++i) {
        const Hero& hero = *heroes[size_t(i)];
        auto* cell = m_heroes->Data(i)->Find<D_Canvas>("HeroCanvs");
        onClick(cell, &HeroFrame_Preference::_listBoxClickEvt);
        showPortrait(cell, hero);
        cell->Find("selectedImg")->setVisible(isPreferred(&hero));
        const T_SkillInfo* talent = StaticDB::Instance()->GetSkillInfo(hero.GetTalentSkillId());
        cell->Find("talentIconBg")->setVisible(talent);
        cell->Find("CareerImgTalent")->setVisible(talent);
        if (talent) cell->Find<D_Image>("CareerImgTalent")->SetImage(talent->Icon);
    }
}

void HeroFrame_Preference::_refreshSelected() {
    const std::vector<Hero*> preferred = GetMainPlayer()->GetPreferenceHeroes();
    for (size_t i = 0; i < m_selected.size(); ++i) {
        D_Canvas* cell = m_selected[i];
        const bool taken = i < preferred.size();
        cell->SetTouchEnable(taken);
        if (taken)
            showPortrait(cell, *preferred[i]);
        else
            for (D_Control* part : cell->controls()) part->setVisible(part->GetName() == "BkImg");
    }
    layout()
        ->GetRoot()
        ->Find<D_Label>("HeroPreferenceCanvas.HeroLabel")
        ->SetText(formatText(GetTextInfo(TextCount), int(preferred.size()), int(m_selected.size())));
    for (int i = 0; i < m_heroes->Count(); ++i) {
        auto* cell = m_heroes->Data(i)->Find<D_Canvas>("HeroCanvs");
        cell->Find("selectedImg")
            ->setVisible(isPreferred(GetMainPlayer()->GetHeroById(uint32_t(cell->getTag()))));
    }
}

void HeroFrame_Preference::_listBoxClickEvt(D_Control* cell) {
    Player* player = GetMainPlayer();
    const auto id = uint32_t(cell->getTag());
    if (!player->RemovePreferenceHero(id)) {
        if (player->GetPreferenceHeroes().size() >= m_selected.size())
            return MsgInfoFrame::Instance()->ShowMsgWithTextID(TextNoRoom);
        player->AddPreferenceHero(id);
    }
    _refreshSelected();
}

void HeroFrame_Preference::_selectedItemClickEvt(D_Control* cell) {
    GetMainPlayer()->RemovePreferenceHero(uint32_t(cell->getTag()));
    _refreshSelected();
}

void HeroFrame_Preference::_backClick(D_Control*) {
    Close();
    HeroFrame::Instance()->Show();
}

void HeroFrame_Preference::_doClose() {
    FormBase::_doClose();
    UserLocalData::Instance()->FlushData(LocalHeroPreference);
}
