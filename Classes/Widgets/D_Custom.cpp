#include "Classes/Widgets/D_Custom.h"

D_Control* D_Custom::Clone() {
    auto* copy = makeControl<D_Custom>(getContentSize().width, getContentSize().height, m_file);
    copy->cloneChildren(this);
    copy->AttributeClone(this);
    return copy;
}
