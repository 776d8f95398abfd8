#include "Classes/UI/GuildDomain/CD_HeroRecruitFrame.h"

#include <set>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"

namespace {

enum : uint32_t { TextTitle = 115096, TextNotAllowed = 115127 };

// Returns the first hero of each family. The others are stronger versions of him.
std::vector<const T_HeroInfo*> families() {
    constexpr uint16_t anyHero = 1;
    // Reads the table of heroes if necessary, which also fills `guildHeroes`.
    heroTables().GetHeroInfo(anyHero);
    std::vector<const T_HeroInfo*> all;
    std::set<uint16_t> known;
    for (auto [id, kind] : StaticDB_Consortia::Instance()->guildHeroes())
        if (known.insert(kind->Mark).second) all.push_back(kind);
    return all;
}

// `DungeonStar` is a price only for guild heroes.
int32_t priceOf(const T_HeroInfo& kind) { return kind.DungeonStar; }
bool isAffordable(const T_HeroInfo& kind) { return Guild::record().wealth >= priceOf(kind); }

}  // namespace

void CD_HeroRecruitFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
}

void CD_HeroRecruitFrame::Refresh() {
    if (IsShow()) _initData();
}

void CD_HeroRecruitFrame::_initData() {
    FormBase::_initData();
    setText("CMoneyCanvas.Label", std::to_string(Guild::record().wealth));
    const auto kinds = families();
    auto* list = get<D_ListBox>("HeroListBox");
    buildInPlace(list, int(kinds.size()));
    for (size_t i = 0; i < kinds.size(); ++i)
        fill(list->Data(int(i))->Find<D_Canvas>("InfoCanvs"), *kinds[i]);
}

void CD_HeroRecruitFrame::fill(D_Canvas* card, const T_HeroInfo& kind) {
    card->SetText("NameLabel", uint32_t(kind.NameID));
    card->SetPicture("BaseCanvs.HeroImg", kind.Icon_a);
    PlayBreathingAnim(card->Find("BaseCanvs.HeroImg"));
    const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(kind.Skill1), 1);
    card->SetText("SkillCanvs.NameLabel", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    card->SetText("SkillCanvs.TextLabel", skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    // Turns the card back to its front, in case it was turned over before.
    card->Show("BaseCanvs");
    card->Show("SkillCanvs", false);
    card->stopActions();
    card->setScaleX(1);
    card->RemoveAllEvent();
    onTap(card, this, [this, card] { flip(card); });

    const bool isOurs = GetConsortiaPlayer()->hasGuildHero(kind.Mark);
    card->Show("ExchangeCanvs", !isOurs);
    card->Show("NoChangeLabel", isOurs);
    card->SetText("NoChangeLabel", Texts::Yours);
    const bool affordable = isAffordable(kind);
    card->SetText("ExchangeCanvs.Label", std::to_string(priceOf(kind)));
    card->Find<D_Label>("ExchangeCanvs.Label")->SetColor(affordable ? White : Red);
    card->Find("ExchangeCanvs.Bkg")->SetGray(!affordable);
    auto* take = card->Find("ExchangeCanvs");
    take->RemoveAllEvent();
    onTap(take, this, [this, id = kind.Id] { recruit(id); });
}

void CD_HeroRecruitFrame::flip(D_Canvas* card) {
    constexpr float seconds = 0.15f;
    if (card->runningActions()) return;
    const auto turn = [card] {
        const bool showsHero = card->Find("BaseCanvs")->isVisible();
        card->Show("BaseCanvs", !showsHero);
        card->Show("SkillCanvs", showsHero);
    };
    card->run(engine::Sequence::create({engine::ScaleTo::create(seconds, 0, 1),
                                        engine::Call::create(engine::bind(this, turn)),
                                        engine::ScaleTo::create(seconds, 1, 1)}));
}

void CD_HeroRecruitFrame::recruit(uint16_t id) {
    const T_HeroInfo* kind = heroTables().GetHeroInfo(id);
    if (!kind) return;
    if (!Guild::HaveConsortiaAuthority(ConsortiaOpt::RecruitHeroes)) return say(TextNotAllowed);
    if (!isAffordable(*kind)) return say(Texts::ClubTooPoor);
    PayAlertFrame::Instance()->DoPay(PayGuildWealth, priceOf(*kind), PayGuildHero, {id}, this);
}
