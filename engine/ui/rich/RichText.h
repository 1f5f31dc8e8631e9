#pragma once

#include "engine/ui/rich/RichElement.h"
#include "engine/ui/rich/RichWidget.h"

namespace cc::ui {

/// Shows texts, images and other nodes, one after the other.
class RichText : public RichWidget {
public:
    static RichText* create() { return createWithInit<RichText>(); }
    RichText() : RichWidget(Flow::Tags::numbered) {}
    std::string getDescription() const override { return "RichText"; }

    void pushBackElement(RichElement* element) { insertPart(element, atEnd); }
    void insertElement(RichElement* element, int index) { insertPart(element, index); }
    void removeElement(int index) { removePart(index); }
    void removeElement(RichElement* element) { removePart(element); }

protected:
    void placeContainer() override { _container->setPosition(getSize().width / 2, getSize().height / 2); }
    Widget* createCloneInstance() const override { return create(); }
};

}
