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

    void Show(const Building* post);  // null: does nothing
    void ShowFor(const ScreenTarget& target) override;
    void Refresh() override;
    void Refresh(const Building* post);  // updates the window if it shows this post

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    const Building* post() const;     // null if it was removed
    const Hero* model() const;        // the hero whose likeness the post is; null: none
    void _setHeroInfo();              // shows the model
    void showSkill();                 // shows the skill that the post has from the model
    void mark();                      // marks the model in the list, and greys heroes who can't be models
    void setModel(const Hero* hero);  // null: removes the model

    int32_t m_post = 0;  // id of the building
    HeroList m_heroes;
    PagedText m_explanation;  // explains the skill
};
