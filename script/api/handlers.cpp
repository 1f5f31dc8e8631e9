#include "script/api/common.h"

namespace script {

using namespace cc;

const Classes handlers = {
    CLASS(ScriptHandlerMgr, void, PLAIN(getInstance, addObjectHandler, removeObjectHandler, removeObjectAllHandlers)),
};

}
