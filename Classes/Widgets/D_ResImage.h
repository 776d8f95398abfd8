// An icon that explains itself when it is tapped: a resource, or a value such as battle power. ResTip.xml
// lists them.
#pragma once

#include "Classes/Widgets/D_Image.h"

class D_ResImage : public D_Image {
public:
    D_ResImage(float width, float height);

    void SetResID(int resource);  // `Id` in ResTip.xml
    int GetResID() const { return m_resource; }
    // Called at creation, and again after a list has removed the handlers from its items.
    void explainWhenTapped();
    D_Control* Clone() override;
    bool doesSomething() const override { return IsTouchEnable(); }

private:
    void explain(D_Control*);

    int m_resource = 0;
};

// Set by the screens: opens the explanation of an icon.
extern std::function<void(int resource)> g_explainResource;
