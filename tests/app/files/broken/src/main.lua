error "no start"
