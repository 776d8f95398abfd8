// The heroes for guilds, one of each family. The guild's wealth pays for those whom it doesn't have yet.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

struct T_HeroInfo;

class CD_HeroRecruitFrame : public FormBase, public Refreshable {
public:
    CD_HeroRecruitFrame() : FormBase("cd_herorecruit.xml") {}
    static CD_HeroRecruitFrame* Instance() { return single<CD_HeroRecruitFrame>(); }

    void Refresh() override;

protected:
    void _setText() override;
    void _initData() override;

private:
    void fill(D_Canvas* card, const T_HeroInfo& kind);
    void flip(D_Canvas* card);    // turns the card over: it shows the hero, or his skill
    void recruit(uint16_t kind);  // asks the leader whether the guild pays for him
};
