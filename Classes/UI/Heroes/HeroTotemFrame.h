// The window of a Carved Post: the hero whose likeness it is, and the skill that it has from him.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class Building;

class HeroTotemFrame : public FormBase, public Refreshable {
public:
    HeroTotemFrame() : FormBase("heroTotem.xml") {}
    static HeroTotemFrame* Instance() { return single<HeroTotemFrame>(); }

    void Show(const Building* post);
    void ShowFor(const ScreenTarget& target) override;
    void Refresh() override;
    void Refresh(const Building* post);  // updates the window if it shows this post

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    const Building* post() const;
    const Hero* model() const;  // the hero of the post; null: none
    void _setHeroInfo();
    void mark();
    void setHero(const Hero* hero);

    int32_t m_post = 0;
    HeroList m_heroes;
    PagedText m_skill;
};
